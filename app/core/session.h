// Who is signed in, and what they may do; empty and 0 when nobody is.
#pragma once

#include <cstdint>
#include <set>
#include <string>

#include "engine/visit.h"

namespace app {

// Flags.
enum class ZelmoraRole { Basic = 0, Designer = 1, Admin = 2, AllSpecializedRole = 3 };

class Session {
public:
    static inline std::string m_email, m_token, m_crmAccountId;
    static inline int32_t m_userId = 0;
    static void SetCredentials(const std::string& email, const std::string& token, int32_t userId,
                               const std::string& crmAccountId);
    static void CleanCredential() { SetCredentials("", "", 0, ""); }

    static void ConfigZelmoraRoles();  // every signed-in user is a designer
    static bool HasCurrentUserRole(ZelmoraRole role);

private:
    static inline int currentZelmoraRole = 0;
};

// Something in several steps that is lost without the page, and that only its owner can finish. Signing out
// waits for its end, and people are asked before they close the page.
class Errand {
public:
    Errand() { underway.insert(owner); }
    ~Errand() { underway.erase(underway.find(owner)); }
    bool IsOwnerHere() const { return Session::m_userId == owner; }
    static bool IsAnyUnderway() { return underway.count(Session::m_userId) > 0; }  // of who is signed in

private:
    static inline std::multiset<int32_t> underway;  // by their owners

    const int32_t owner = Session::m_userId;
    engine::LeavingQuestion question;
};

}  // namespace app
