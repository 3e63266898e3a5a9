#include "app/core/session.h"

namespace app {

void Session::SetCredentials(const std::string& email, const std::string& token, int32_t userId,
                             const std::string& crmAccountId) {
    currentZelmoraRole = 0;
    m_email = email;
    m_token = token;
    m_userId = userId;
    m_crmAccountId = crmAccountId;
}

void Session::ConfigZelmoraRoles() {
    currentZelmoraRole |= static_cast<int>(ZelmoraRole::Designer);
}

bool Session::HasCurrentUserRole(ZelmoraRole role) {
    const int asked = static_cast<int>(role);
    if (role == ZelmoraRole::AllSpecializedRole) return (currentZelmoraRole & asked) != 0;
    return (currentZelmoraRole & asked) == asked;
}

}  // namespace app
