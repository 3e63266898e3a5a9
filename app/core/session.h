// Who is signed in, and what they may do; empty and 0 when nobody is.
#pragma once

#include <cstdint>
#include <optional>
#include <string>

#include "engine/visit.h"

namespace app {

// Flags.
enum class ZelmoraRole { Basic = 0, Designer = 1, Admin = 2, AllSpecializedRole = 3 };

class Session {
public:
    static inline std::string m_email, m_token, m_crmAccountId;
    static inline std::string m_name, m_lastName;  // empty where the service doesn't tell them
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
// waits for its end, and the owner is asked before the page closes.
class Errand {
public:
    Errand();
    ~Errand();
    bool IsOwnerHere() const { return Session::m_userId == owner; }
    static bool IsAnyUnderway();  // of who is signed in
    static void FollowSignIn();   // whom the page belongs to now

private:
    void AskItsOwner() const;

    const int32_t owner = Session::m_userId;
    mutable std::optional<engine::LeavingQuestion> question;
};

}  // namespace app
