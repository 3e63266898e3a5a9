// The remembered sign-in, and what the server answers to one.
#pragma once

#include <optional>

#include "engine/io/record.h"

namespace app {

// Lives in the protected store and nowhere else.
struct CredentialsData {
    engine::OptionalText user, pass;

    static std::optional<CredentialsData> Remembered();
    void Remember() const;
    static void Forget();

    ZELMORA_RECORD(CredentialsData, user, pass)
};

std::string WrongCredentialsText();  // for the user

struct CredentialsReceiver1 {
    engine::OptionalText token;  // empty when e-mail or password are wrong
    int32_t userId = 0;

    ZELMORA_RECORD(CredentialsReceiver1, token, userId)
};

struct CredentialsReceiver02 {
    engine::OptionalText accountId;
    engine::OptionalText name, lastName;  // as people have registered

    ZELMORA_RECORD(CredentialsReceiver02, accountId, name, lastName)
};

struct CredentialsReceiver01 {
    CredentialsReceiver02 user;

    ZELMORA_RECORD(CredentialsReceiver01, user)
};

struct CredentialsReceiver0 {
    CredentialsReceiver1 signinBody;
    CredentialsReceiver01 getUserDataBody;

    ZELMORA_RECORD(CredentialsReceiver0, signinBody, getUserDataBody)
};

}  // namespace app
