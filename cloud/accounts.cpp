// Who people are: sign-in and sign-out, render credits, and the tokens that every other group relies on.
#include <algorithm>
#include <iostream>

#include "cloud/host_names.h"
#include "cloud/number.h"
#include "cloud/render_records.h"
#include "cloud/secrets.h"
#include "cloud/service.h"

namespace cloud {

namespace {

using Json = nlohmann::ordered_json;

// In seconds, since both are added to Now(): a client that asks for 9000000 gets 2592000, which is
// 30 days.
constexpr int64_t LONGEST_SESSION = 30 * 24 * 3600, PLACE_TIME = 365 * 24 * 3600;
constexpr int64_t MOST_SESSIONS = 1000;  // of an account; the oldest end
constexpr int UNLIMITED_CREDITS = 100;   // what clients are told where renders are free

// The client tells a refused sign-in by its empty token; an error status would mean an expired one to it.
Json SignInAnswer(const std::string& token, int64_t userId, const Json& user) {
    return {{"signinBody", {{"token", token}, {"userId", userId}}}, {"getUserDataBody", {{"user", user}}}};
}

// OpenSession() stores this and WhoSignsIn() works it out again, so both must pass the account's
// id as the same text. The same sender gives another place for another account.
std::string PlaceOf(const Call& call, const std::string& account) {
    return Fingerprint(account + ' ' + call.Sender());
}

// The password that an account gets when no other is given stands in this program, for everybody to read. It
// counts on this computer alone.
bool IsPublished(Service& service, const std::string& password, const std::string& hash) {
    // EnsureAccount() writes one hash to both the account and the notes. Once the account has a
    // password of its own, its hash isn't among them and this is false.
    return password == Options().demoPassword && IsOpenToOthers(service.options) &&
           service.database.First("SELECT 1 FROM notes WHERE value = ?", {hash});
}

// Checks the form, then the wait, then the password, and only then writes a session. The token
// itself goes to the client; the table gets its fingerprint, by which SignIn() finds it.
void OpenSession(Call& call, Service& service) {
    const auto form = call.ReadForm();
    if (!form) return;
    const int64_t duration = std::min(ParseNumber(form->Get("sessionDuration")).value_or(0), LONGEST_SESSION);
    if (form->Get("email").empty() || form->Get("password").empty() || duration == 0) {
        return call.Refuse(400, "A sign-in needs email, password and sessionDuration");
    }

    const std::string email = form->Get("email"), sender = call.Sender();
    // Asked before the password is hashed, so an attempt that has to wait costs no hashing.
    if (const int64_t wait = service.signIns.SecondsToWait(email, sender)) {
        call.SetHeader("Retry-After", std::to_string(wait));
        return call.Refuse(429, "Too many attempts. Wait a little and try again");
    }

    const auto account = service.database.First(
        "SELECT id, team, password, name, last_name FROM accounts WHERE email = ?", {email});
    // An unknown address takes as long as a wrong password, so that nobody learns who has an account.
    static const std::string NOBODY = HashOfNobody(service.options.passwordPasses);
    const std::string password = form->Get("password"), hash = account ? account->Text(2) : NOBODY;
    // IsPassword() stands first so that it runs for an unknown address too; with !account before
    // it, that answer would come sooner.
    if (!IsPassword(password, hash) || !account || IsPublished(service, password, hash)) {
        service.signIns.Failed(email, sender);
        return call.Reply(SignInAnswer("", 0, {{"accountId", ""}}));
    }
    service.signIns.Succeeded(email, sender);

    const std::string token = RandomId();
    // The session, the trimming and the place are committed together, and the reply follows, so no
    // client holds a token whose session wasn't written.
    service.reserve.Use([&] {
        Database::Transaction transaction(service.database);
        service.database.Change("INSERT INTO sessions VALUES (?, ?, ?)",
                                {Fingerprint(token), account->Number(0), Now() + duration});
        // LIMIT -1 sets no limit and OFFSET skips the newest 1000, the new one among them: of 1002
        // sessions the two with the lowest rowid go.
        service.database.Change(
            "DELETE FROM sessions WHERE rowid IN (SELECT rowid FROM sessions WHERE account = ? "
            "ORDER BY rowid DESC LIMIT -1 OFFSET ?)",
            {account->Number(0), MOST_SESSIONS});
        service.database.Change("INSERT OR REPLACE INTO sign_in_places VALUES (?, ?)",
                                {PlaceOf(call, account->Text(0)), Now() + PLACE_TIME});
        transaction.Commit();
    });
    call.Reply(SignInAnswer(
        token, account->Number(0),
        {{"accountId", account->Text(1)}, {"name", account->Text(3)}, {"lastName", account->Text(4)}}));
}

void CloseSession(Call& call, Service& service) {
    const auto form = call.ReadForm();
    if (!form) return;
    service.reserve.Use([&] {
        service.database.Change("DELETE FROM sessions WHERE token_hash = ?",
                                {Fingerprint(call.Header("token"))});
    });
    call.Reply(Json::object());
}

void TellCredits(Call& call, Service& service) {
    // Comes before the count, so that what it changes shows in the number told.
    EndLostOrders(service);
    const int credits =
        service.options.renderCredits > 0 ? CreditsOf(service, call.user.id) : UNLIMITED_CREDITS;
    call.Reply({{"StatusMsg", {{"status", "OK"}, {"code", 200}, {"message", ""}}},
                {"Data",
                 {{"quantity", credits},
                  {"paidQuantity", 0},
                  {"freeQuantity", credits},
                  {"expiresAt", ""},
                  {"isPermanent", true}}}});
}

}  // namespace

// Fills call.user from an unexpired session, or answers 401 itself, so on false the caller has
// nothing more to reply. A session that ends at this very second is over.
bool SignIn(Call& call, Service& service) {
    const auto found = service.database.First(
        "SELECT id, email, team FROM sessions JOIN accounts ON id = account WHERE token_hash = ? AND expires "
        "> ?",
        {Fingerprint(call.Header("token")), Now()});
    if (!found) {
        call.Refuse(401, "Sign in again");
        return false;
    }
    call.user = {found->Number(0), found->Text(1), found->Text(2)};
    return true;
}

// Without a readable form the email is empty. An unknown address gets a place made from the email
// instead of the id, and never counts as known, since the last value needs an account as well.
Asker WhoSignsIn(const Call& call, Service& service) {
    const auto form = Form::Parse(call.body);
    const std::string email = form ? form->Get("email") : "";
    const auto account = service.database.First("SELECT id FROM accounts WHERE email = ?", {email});
    const std::string place = PlaceOf(call, account ? account->Text(0) : email);
    return {call.Sender(), place,
            account && service.database.First("SELECT 1 FROM sign_in_places WHERE place = ?", {place})};
}

// Takes a hash, not a password. It opens no transaction, so callers hold one: otherwise a failure
// midway could leave old sessions open under the new password.
void SetPassword(Service& service, int64_t account, const std::string& hash) {
    service.database.Change("UPDATE accounts SET password = ? WHERE id = ?", {hash, account});
    for (const std::string table : {"sessions", "password_links", "uploads"}) {
        service.database.Change("DELETE FROM " + table + " WHERE account = ?", {account});
    }
}

// Browsers keep unsaved homes under an account's number. Nobody gets one that somebody else has had, not even
// when the service went back to an older state and has forgotten them. The first account is that of the
// catalogue's owner, who stays the same.
bool AddAccount(Service& service, const std::string& email, const std::string& name,
                const std::string& lastName, const std::string& passwordHash) {
    // Gives 1 to 2147483647. The remainder is taken before abs(), which fails in SQLite on the
    // smallest 64-bit number.
    const std::string number = "iif(EXISTS (SELECT 1 FROM accounts), 1 + abs(random() % 0x7FFFFFFF), 1)";
    const auto added =
        service.database.Change("INSERT INTO accounts (id, email, name, last_name, team, password) VALUES (" +
                                    number + ", ?, ?, ?, ?, ?) ON CONFLICT (email) DO NOTHING",
                                {email, name, lastName, RandomId(), passwordHash});
    // False when the address is taken; that account stays as it was.
    return added > 0;
}

// The note keeps the hash of the password given last. When the same one is given again, nothing is
// written, so a password that the account has changed to since then stays. Another one replaces it
// and ends the sessions.
int64_t EnsureAccount(Service& service, const std::string& email, const std::string& password) {
    const auto find = [&] {
        return service.database.First("SELECT id FROM accounts WHERE email = ?", {email});
    };
    const std::string note = "password given to " + email;
    const auto given = service.database.First("SELECT value FROM notes WHERE name = ?", {note});
    const auto account = find();
    if (account && given && IsPassword(password, given->Text(0))) return account->Number(0);

    const std::string hash = HashPassword(password, service.options.passwordPasses);
    Database::Transaction transaction(service.database);
    if (!account) {
        AddAccount(service, email, "Demo", "", hash);
    } else {  // also when somebody has registered this address before it was given
        SetPassword(service, account->Number(0), hash);
    }
    service.database.Change("INSERT OR REPLACE INTO notes VALUES (?, ?)", {note, hash});
    transaction.Commit();
    // Asked again, because the database chose a new account's number.
    return find()->Number(0);
}

// Needs service.owner to be an account that exists.
void CloseToOthers(Service& service) {
    const auto owner =
        service.database.First("SELECT email, password FROM accounts WHERE id = ?", {service.owner});
    if (!IsPublished(service, service.options.demoPassword, owner->Text(1))) return;
    Database::Transaction transaction(service.database);
    // Writes the same hash again. What matters is that SetPassword() also deletes the sessions,
    // password links and uploads opened while the password still counted.
    SetPassword(service, service.owner, owner->Text(1));
    transaction.Commit();
    std::cerr << "Others can connect, so nobody can sign in as " << owner->Text(0)
              << ", who owns the catalogue: everybody knows the password. To set up an owner of your own, "
                 "start with ZELMORA_DEMO_EMAIL and ZELMORA_DEMO_PASSWORD set."
              << std::endl;
}

void AddAccounts(Routes& routes) {
    routes.Post("/api/auth/signin", Access::Anyone, OpenSession, Pace::Password);
    routes.Post("/api/users/logout", Access::SignedIn, CloseSession);
    routes.Get("/gateway/users/me/checkCloudCredits", Access::SignedIn, TellCredits);
}

}  // namespace cloud
