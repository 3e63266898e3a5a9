// Stands in for the product's web site: registration, forgotten passwords and the support form.
// Nothing leaves this computer: what the real site would mail is written into the data folder's mail/.
#include <fmt/chrono.h>
#include <fmt/format.h>

#include <algorithm>
#include <fstream>

#include "app/core/texts/password_rule.h"
#include "cloud/host_names.h"
#include "cloud/secrets.h"
#include "cloud/service.h"
#include "cloud/texts.h"

namespace cloud {

namespace {

// Counted in bytes: a letter with an accent takes two or more of them in UTF-8.
constexpr size_t LONGEST_TEXT = 200;
constexpr int64_t LINK_TIME = 3600;  // as the mail says
constexpr int64_t MOST_LINKS = 5;    // that an account has at a time

// The style sheet's braces are doubled because fmt takes single ones for places to fill: {0} is
// the title, used twice, {1} the content and {2} the language. Title and content go in as markup,
// so what a visitor typed has to pass through EscapeHtml first.
constexpr const char* PAGE = R"(<!doctype html>
<html lang="{2}"><head><meta charset="utf-8"><meta name="viewport" content="width=device-width">
<title>{0} · Zelmora</title><style>
body{{font:16px/1.5 system-ui,sans-serif;color:#18222f;background:#f5f5f2;margin:0;padding:10vh 20px}}
main{{max-width:420px;margin:auto;background:#fff;border-radius:14px;padding:32px}}
h1{{font-size:24px;margin:0 0 12px}}label{{display:block;margin:16px 0;font-weight:600}}
input,textarea{{display:block;box-sizing:border-box;width:100%;margin-top:6px;padding:12px;font:inherit;font-weight:400;border:1px solid #647080;border-radius:10px}}
button{{width:100%;min-height:48px;border:0;border-radius:10px;background:#1f2f4b;color:#fff;font:inherit;font-weight:700}}
</style></head><body><main><h1>{0}</h1>{1}</main></body></html>)";

// Escapes nothing, since Link hands over a whole anchor as the text.
std::string Paragraph(const std::string& text) {
    return "<p>" + text + "</p>";
}

// Title and reason are keys into the texts, not the words to show.
void RefusePage(Call& call, int status, const Texts& texts, const char* title, const char* reason) {
    call.SetStatus(status);
    ReplyPage(call, texts, texts.at(title), Paragraph(texts.at(reason)));
}

// A line that ended early would become a header of the mail.
bool IsOneLine(const std::string& text) {
    // Letters are compared unsigned: as signed ones, UTF-8 bytes above 127 would be negative and
    // names with accents would be refused. Tabs are refused along with line breaks.
    return text.size() <= LONGEST_TEXT &&
           std::none_of(text.begin(), text.end(), [](unsigned char letter) { return letter < ' '; });
}

bool IsEmail(const std::string& text) {
    const size_t at = text.find('@');
    // Something has to stand before the at sign and a dot somewhere after it; a dot in the front
    // part alone isn't enough.
    return at != std::string::npos && at > 0 && text.find('.', at) != std::string::npos && IsOneLine(text);
}

// Recipient and subject become header lines, so neither may hold a line break. The text follows a
// blank line and may have several lines.
void Mail(const Service& service, const std::string& to, const std::string& subject,
          const std::string& text) {
    const auto folder = service.options.data / "mail";
    std::filesystem::create_directories(folder);
    // The time is only good to the second; the random letters keep apart two mails written within
    // the same one.
    const auto path =
        folder / fmt::format("{:%Y%m%d-%H%M%S}-{}.txt", fmt::gmtime(Now()), RandomId().substr(0, 6));
    std::ofstream file(path);
    file << "To: " << to << "\nSubject: " << subject << "\n\n" << text << "\n";
    // Closing writes out what is still buffered, so a full disk may show only now. A mail cut
    // short is removed, and the exception keeps the caller from reporting success.
    file.close();
    if (file) return;
    std::filesystem::remove(path);
    throw NoRoom("a mail");
}

// Checks come first and the hashing last, because hashing a password is slow on purpose and a
// refused request shouldn't cost that much.
void Register(Call& call, Service& service) {
    const auto form = call.ReadForm();
    if (!form) return;
    const std::string email = form->Get("email"), name = form->Get("name"), lastName = form->Get("lastname");
    if (form->Get("client") != service.options.registrationKey) return call.Refuse(403, "Unknown client");
    if (!IsEmail(email) || !app::IsGoodPassword(form->Get("password")) || name.empty() || lastName.empty() ||
        !IsOneLine(name) || !IsOneLine(lastName)) {
        return call.Refuse(
            400, fmt::format("Registering takes email, name, lastname and a password of {} to {} characters",
                             app::SHORTEST_PASSWORD, app::LONGEST_PASSWORD));
    }
    if (service.database.First("SELECT 1 FROM accounts WHERE email = ?", {email}))
        return call.Refuse(409, "This e-mail has an account already");
    if (!service.registrations.Allows(call.Sender())) {
        call.SetHeader("Retry-After", "3600");
        return call.Refuse(429, "Too many accounts were made from here. Try again in an hour");
    }
    const std::string hash = HashPassword(form->Get("password"), service.options.passwordPasses);
    // Another request may have taken the same e-mail since the look-up above, for instance while
    // this one was hashing. AddAccount then returns false, and the answer is the same as for the
    // look-up.
    if (!AddAccount(service, email, name, lastName, hash))
        return call.Refuse(409, "This e-mail has an account already");
    call.Reply({{"registered", email}});
}

// --- What the service is ---

std::string Link(const std::string& address, const std::string& text) {
    // Address and text go in unescaped: callers pass fixed paths and entries of the texts.
    return Paragraph("<a href=\"" + address + "\">" + text + "</a>");
}

void ShowAbout(Call& call, Service& service) {
    const Texts texts = TextsFor(call, service);
    ReplyPage(call, texts, texts.at("SITE_00"),
              Paragraph(texts.at("SITE_01")) + Link("/site/condiciones/", texts.at("SITE_02")) +
                  Link("/site/soporteform/", texts.at("POP_37")));
}

void ShowConditions(Call& call, Service& service) {
    const Texts texts = TextsFor(call, service);
    ReplyPage(
        call, texts, texts.at("SITE_02"),
        Paragraph(texts.at("SITE_03")) + Paragraph(texts.at("SITE_04")) + Paragraph(texts.at("SITE_05")));
}

// --- Forgotten passwords ---

void AskForLink(Call& call, Service& service) {
    const Texts texts = TextsFor(call, service);
    ReplyPage(call, texts, texts.at("LOG_06"),
              fmt::format(R"(<p>{}</p><form method="post">
<label>{}<input name="email" type="email" autocomplete="email" required></label><button>{}</button></form>)",
                          texts.at("SITE_06"), texts.at("LOG_01"), texts.at("SITE_07")));
}

// Says the same whether or not the account exists.
void SendLink(Call& call, Service& service) {
    const auto form = call.ReadForm();
    if (!form) return;
    const Texts texts = TextsFor(call, service);
    const std::string token = RandomId();
    // One statement looks up the account, counts its links and adds the new one. Expired links
    // don't count, so with five live ones nothing is inserted until one runs out or is used. Only
    // the token's fingerprint is stored; the token itself goes into the mail and can't be read
    // back from the table.
    const auto sent = service.database.Change(
        "INSERT INTO password_links SELECT ?1, id, ?2 + ?3 FROM accounts WHERE email = ?4 AND "
        "(SELECT count(*) FROM password_links WHERE account = id AND expires > ?2) < ?5",
        {Fingerprint(token), Now(), LINK_TIME, form->Get("email"), MOST_LINKS});
    // Nothing was inserted if the account is unknown or has its five links already. Both cases
    // skip the mail and fall through to the same page.
    if (sent > 0) {
        Mail(service, form->Get("email"), texts.at("SITE_08"),
             texts.at("SITE_33") + "\n\n" +
                 AddressForMails(service.options, call.Header("Host"), call.Receiver()) +
                 "/site/requestpassw/" + token);
    }
    ReplyPage(call, texts, texts.at("SITE_09"),
              Paragraph(texts.at("SITE_10")) + Paragraph(texts.at("SITE_11")));
}

void ShowExpired(Call& call, const Texts& texts) {
    call.SetStatus(404);
    ReplyPage(call, texts, texts.at("SITE_16"), Link("/site/requestpassw/", texts.at("SITE_17")));
}

// Also true for a link that was used or never existed, as neither has a row. It only looks: the
// link stays valid until ChangePassword deletes it.
bool HasExpired(const Call& call, Service& service) {
    return !service.database.First("SELECT 1 FROM password_links WHERE token_hash = ? AND expires > ?",
                                   {Fingerprint(call.Part(1)), Now()});
}

// Nobody should think of a password in vain.
void AskForPassword(Call& call, Service& service) {
    const Texts texts = TextsFor(call, service);
    if (HasExpired(call, service)) return ShowExpired(call, texts);
    // The doubled braces leave single ones in the pattern: bounds of 8 and 64, say, would give
    // .{8,64}. The browser's check only saves a round trip; ChangePassword checks the password
    // again.
    ReplyPage(call, texts, texts.at("SITE_12"),
              fmt::format(
                  R"(<form method="post"><label>{}<input name="password" type="password" placeholder="{}"
pattern=".{{{},{}}}" title="{}" autocomplete="new-password" required></label><button>{}</button></form>)",
                  texts.at("SITE_13"), texts.at("REG_15"), app::SHORTEST_PASSWORD, app::LONGEST_PASSWORD,
                  texts.at("POP_527"), texts.at("SAV_00")));
}

void ChangePassword(Call& call, Service& service) {
    const auto form = call.ReadForm();
    if (!form) return;
    const Texts texts = TextsFor(call, service);
    // Checked before the link is touched, so that a password of the wrong length doesn't use it
    // up.
    if (!app::IsGoodPassword(form->Get("password")))
        return RefusePage(call, 400, texts, "SITE_14", "POP_527");
    // Spares the hashing for a dead link. It doesn't settle the matter, since the link can expire
    // or be used before the deletion below.
    if (HasExpired(call, service)) return ShowExpired(call, texts);
    // Hashed before the transaction begins, so that the database isn't held up meanwhile.
    const std::string hash = HashPassword(form->Get("password"), service.options.passwordPasses);
    Database::Transaction transaction(service.database);
    // Deleting and reading the account in one statement makes a link work once: of two requests
    // with the same token, only one gets a row back, and the other sees the page for expired
    // links.
    const auto link = service.database.First(
        "DELETE FROM password_links WHERE token_hash = ? AND expires > ? RETURNING account",
        {Fingerprint(call.Part(1)), Now()});
    if (!link) return ShowExpired(call, texts);
    SetPassword(service, link->Number(0), hash);
    // Deletion and new password take effect together; leaving earlier doesn't commit the deletion.
    transaction.Commit();
    ReplyPage(call, texts, texts.at("SITE_18"), Link("/", texts.at("SITE_19")));
}

// --- Support ---

void AskForMessage(Call& call, Service& service) {
    const Texts texts = TextsFor(call, service);
    const std::string buyer = call.Query("creditsFor");  // an account
    // With creditsFor given, the address's own subject is ignored and one is put together from a
    // fixed text and that account.
    const std::string subject = buyer.empty() ? call.Query("subject") : texts.at("SITE_34") + " " + buyer;
    // E-mail and subject come from the address of the page, which anybody can write, so both are
    // escaped before they land in the value attributes.
    ReplyPage(call, texts, texts.at("POP_37"),
              fmt::format(R"(<form method="post">
<label>{}<input name="email" type="email" value="{}" autocomplete="email" required></label>
<label>{}<input name="subject" value="{}" required></label>
<label>{}<textarea name="message" rows="5"></textarea></label><button>{}</button></form>)",
                          texts.at("LOG_01"), EscapeHtml(call.Query("email")), texts.at("SITE_20"),
                          EscapeHtml(subject), texts.at("SITE_21"), texts.at("SITE_22")));
}

void SendMessage(Call& call, Service& service) {
    const auto form = call.ReadForm();
    if (!form) return;
    const Texts texts = TextsFor(call, service);
    const std::string email = form->Get("email"), message = form->Get("message");
    // The message may have line breaks, because it goes below the mail's header; only its size is
    // limited, to 100 * 200 = 20000 bytes. The subject is a header line and has to be a single
    // one.
    if (!IsEmail(email) || !IsOneLine(form->Get("subject")) || message.size() > 100 * LONGEST_TEXT)
        return RefusePage(call, 400, texts, "SITE_23", "SITE_24");
    // Visitors fill the disk with this form, so it stops while there is still some room left for
    // the rest of the service.
    if (!service.letters.Allows(call.Sender()) || !HasRoom(service.options.data, SCARCE_ROOM))
        return RefusePage(call, 429, texts, "SITE_23", "SITE_35");
    Mail(service, "soporte@zelmora.local", form->Get("subject"), email + ": " + message);
    ReplyPage(call, texts, texts.at("SITE_25"), Paragraph(texts.at("SITE_26")));
}

}  // namespace

// Enough for text between tags and for attributes in double quotes, which is how the forms here
// write them. Apostrophes stay as they are, so an attribute in single quotes would need more.
std::string EscapeHtml(const std::string& text) {
    std::string safe;
    for (const char letter : text) {
        if (letter == '&') {
            safe += "&amp;";
        } else if (letter == '<') {
            safe += "&lt;";
        } else if (letter == '"') {
            safe += "&quot;";
        } else {
            safe += letter;
        }
    }
    return safe;
}

void ReplyPage(Call& call, const Texts& texts, const std::string& title, const std::string& content) {
    // Without this a browser could show the form of a link again after the link has been used.
    call.SetHeader("Cache-Control", "no-store");
    call.SetHeader("Referrer-Policy", "no-referrer");  // the address may hold a link's secret
    call.Reply(fmt::format(PAGE, title, content, texts.at("LANG_00")), "text/html; charset=utf-8");
}

// The closing slash is optional in the patterns that end in /?. A token needs at least one letter,
// so the bare requestpassw address goes to the form for the e-mail and a longer one to the form
// for the password. The two routes with Pace::Password are those whose handlers hash a password.
void AddSite(Routes& routes) {
    routes.Post("/site/v_registerpre.php", Access::Anyone, Register, Pace::Password);
    routes.Get("/site/?", Access::Anyone, ShowAbout);
    routes.Get("/site/condiciones/?", Access::Anyone, ShowConditions);
    routes.Get("/site/requestpassw/?", Access::Anyone, AskForLink);
    routes.Post("/site/requestpassw/?", Access::Anyone, SendLink);
    routes.Get("/site/requestpassw/([^/]+)", Access::Anyone, AskForPassword);
    routes.Post("/site/requestpassw/([^/]+)", Access::Anyone, ChangePassword, Pace::Password);
    routes.Get("/site/soporteform/?", Access::Anyone, AskForMessage);
    routes.Post("/site/soporteform/?", Access::Anyone, SendMessage);
}

}  // namespace cloud
