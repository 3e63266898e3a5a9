// Who is signed in, and what they may do; empty and 0 when nobody is.
#pragma once

#include <cstdint>
#include <string>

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

}  // namespace app
