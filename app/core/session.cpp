/*
 * Keeps the signed-in user and their role flags, and a list of the errands underway. A change of
 * credentials goes to those errands, which then hold or drop their question about leaving the
 * page.
 */
#include "app/core/session.h"

#include <algorithm>
#include <vector>

namespace app {

void Session::SetCredentials(const std::string& email, const std::string& token, int32_t userId,
                             const std::string& crmAccountId) {
    // Roles don't carry over to the next user, so ConfigZelmoraRoles has to come after this call.
    currentZelmoraRole = 0;
    m_email = email;
    m_token = token;
    m_userId = userId;
    m_crmAccountId = crmAccountId;
    m_name = m_lastName = "";
    // Comes after m_userId is set, because the errands compare their owner with it.
    Errand::FollowSignIn();
}

void Session::ConfigZelmoraRoles() {
    currentZelmoraRole |= static_cast<int>(ZelmoraRole::Designer);
}

bool Session::HasCurrentUserRole(ZelmoraRole role) {
    const int asked = static_cast<int>(role);
    // Here one flag is enough: a designer has 1, and 1 & 3 is not 0, though it isn't 3 either.
    if (role == ZelmoraRole::AllSpecializedRole) return (currentZelmoraRole & asked) != 0;
    return (currentZelmoraRole & asked) == asked;
}

// --- Errands ---

static std::vector<const Errand*> underway;

Errand::Errand() {
    underway.push_back(this);
    AskItsOwner();
}

Errand::~Errand() {
    std::erase(underway, this);
}

bool Errand::IsAnyUnderway() {
    return std::any_of(underway.begin(), underway.end(), [](auto* one) { return one->IsOwnerHere(); });
}

void Errand::FollowSignIn() {
    for (const Errand* one : underway) one->AskItsOwner();
}

// Who isn't signed in may be the owner.
void Errand::AskItsOwner() const {
    // With owner 5, user 7 is a stranger and the question goes; with user 0 it stays.
    const bool isStranger = Session::m_userId != 0 && !IsOwnerHere();
    if (isStranger) {
        question.reset();
    } else if (!question) {
        question.emplace();
    }
}

}  // namespace app
