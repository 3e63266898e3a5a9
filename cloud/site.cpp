// Stands in for the product's web site: registration, forgotten passwords and the support form.
// Nothing leaves this computer: what the real site would mail is written into the data folder's mail/.
#include <fmt/chrono.h>
#include <fmt/format.h>

#include <algorithm>
#include <fstream>

#include "cloud/secrets.h"
#include "cloud/service.h"

namespace cloud {

namespace {

constexpr size_t SHORTEST_PASSWORD = 8, LONGEST_TEXT = 200;
constexpr int64_t LINK_TIME = 3600;

constexpr const char* PAGE = R"(<!doctype html>
<html lang="{2}"><head><meta charset="utf-8"><meta name="viewport" content="width=device-width">
<title>{0} · Zelmora</title><style>
body{{font:16px/1.5 system-ui,sans-serif;color:#18222f;background:#f5f5f2;margin:0;padding:10vh 20px}}
main{{max-width:420px;margin:auto;background:#fff;border-radius:14px;padding:32px}}
h1{{font-size:24px;margin:0 0 12px}}label{{display:block;margin:16px 0;font-weight:600}}
input,textarea{{display:block;box-sizing:border-box;width:100%;margin-top:6px;padding:12px;font:inherit;border:1px solid #647080;border-radius:10px}}
button{{width:100%;min-height:48px;border:0;border-radius:10px;background:#1f2f4b;color:#fff;font:inherit;font-weight:700}}
</style></head><body><main><h1>{0}</h1>{1}</main></body></html>)";

void RefusePage(Call& call, int status, const std::string& title, const std::string& reason) {
    call.SetStatus(status);
    ReplyPage(call, title, "<p>" + reason + "</p>");
}

// A line that ended early would become a header of the mail.
bool IsOneLine(const std::string& text) {
    return text.size() <= LONGEST_TEXT &&
           std::none_of(text.begin(), text.end(), [](unsigned char letter) { return letter < ' '; });
}

bool IsEmail(const std::string& text) {
    const size_t at = text.find('@');
    return at != std::string::npos && at > 0 && text.find('.', at) != std::string::npos && IsOneLine(text);
}

bool IsGoodPassword(const std::string& text) {
    return text.size() >= SHORTEST_PASSWORD && text.size() <= LONGEST_TEXT;
}

void Mail(const Service& service, const std::string& to, const std::string& subject,
          const std::string& text) {
    const auto folder = service.options.data / "mail";
    std::filesystem::create_directories(folder);
    const auto path =
        folder / fmt::format("{:%Y%m%d-%H%M%S}-{}.txt", fmt::gmtime(Now()), RandomId().substr(0, 6));
    std::ofstream file(path);
    file << "To: " << to << "\nSubject: " << subject << "\n\n" << text << "\n";
    file.close();
    if (file) return;
    std::filesystem::remove(path);
    throw NoRoom("a mail");
}

void Register(Call& call, Service& service) {
    const auto form = call.ReadForm();
    if (!form) return;
    const std::string email = form->Get("email"), name = form->Get("name"), lastName = form->Get("lastname");
    if (form->Get("client") != service.options.registrationKey) return call.Refuse(403, "Unknown client");
    if (!IsEmail(email) || !IsGoodPassword(form->Get("password")) || name.empty() || lastName.empty() ||
        !IsOneLine(name) || !IsOneLine(lastName)) {
        return call.Refuse(400,
                           "Registering takes email, name, lastname and a password of at least 8 characters");
    }
    const auto added = service.database.Change(
        "INSERT OR IGNORE INTO accounts (email, name, last_name, team, password) VALUES (?, ?, ?, ?, ?)",
        {email, name, lastName, RandomId(),
         HashPassword(form->Get("password"), service.options.passwordPasses)});
    if (added == 0) return call.Refuse(409, "This e-mail has an account already");
    call.Reply({{"registered", email}});
}

// --- What the service is ---

void ShowAbout(Call& call, Service&) {
    ReplyPage(
        call, Speak(call, "Acerca de Zelmora", "About Zelmora"),
        Speak(call, R"(<p>Diseña tu casa a escala y amuéblala con productos reales, desde el navegador.</p>
<p><a href="/site/condiciones/">Condiciones de uso y privacidad</a></p>
<p><a href="/site/soporteform/">Soporte técnico</a></p>)",
              R"(<p>Design your home to scale and furnish it with real products, in your browser.</p>
<p><a href="/site/condiciones/">Terms of use and privacy</a></p>
<p><a href="/site/soporteform/">Technical support</a></p>)"));
}

void ShowConditions(Call& call, Service&) {
    ReplyPage(
        call, Speak(call, "Condiciones de uso y privacidad", "Terms of use and privacy"),
        Speak(
            call,
            "<p>Este servicio funciona en este equipo. Tus proyectos, tu nombre y tu e-mail se guardan en la "
            "carpeta de datos del servicio y no salen de él.</p>"
            "<p>Tu contraseña se guarda cifrada. Puedes pedir otra, o que se borre tu cuenta, desde el "
            "formulario de soporte.</p>"
            "<p>Los proyectos son tuyos. Los precios y las medidas del catálogo son orientativos.</p>",
            "<p>This service runs on this computer. Your projects, your name and your e-mail are kept in "
            "the service's data folder and never leave it.</p>"
            "<p>Your password is stored encrypted. You can ask for another one, or for your account to be "
            "deleted, with the support form.</p>"
            "<p>The projects are yours. Prices and sizes in the catalogue are approximate.</p>"));
}

// --- Forgotten passwords ---

void AskForLink(Call& call, Service&) {
    ReplyPage(call, Speak(call, "¿Has olvidado tu contraseña?", "Forgot your password?"),
              Speak(call, R"(<p>Escribe tu e-mail y te enviaremos un enlace para elegir otra.</p>
<form method="post"><label>E-mail<input name="email" type="email" autocomplete="email" required></label>
<button>Enviar enlace</button></form>)",
                    R"(<p>Enter your e-mail and we will send you a link to choose another one.</p>
<form method="post"><label>E-mail<input name="email" type="email" autocomplete="email" required></label>
<button>Send link</button></form>)"));
}

// Says the same whether or not the account exists.
void SendLink(Call& call, Service& service) {
    const auto form = call.ReadForm();
    if (!form) return;
    const std::string token = RandomId();
    const auto sent =
        service.database.Change("INSERT INTO password_links SELECT ?, id, ? FROM accounts WHERE email = ?",
                                {Fingerprint(token), Now() + LINK_TIME, form->Get("email")});
    if (sent > 0) {
        Mail(service, form->Get("email"), Speak(call, "Cambia tu contraseña", "Change your password"),
             service.address + "/site/requestpassw/" + token);
    }
    ReplyPage(
        call, Speak(call, "Revisa tu correo", "Check your mail"),
        Speak(call,
              "<p>Si hay una cuenta con ese e-mail, recibirás un enlace para elegir otra contraseña.</p>"
              "<p>En este equipo los correos se guardan en la carpeta <b>mail</b> de los datos del "
              "servicio.</p>",
              "<p>If there is an account with that e-mail, you will get a link to choose another "
              "password.</p>"
              "<p>On this computer, mails are kept in the folder <b>mail</b> of the service's data.</p>"));
}

void AskForPassword(Call& call, Service&) {
    ReplyPage(
        call, Speak(call, "Elige otra contraseña", "Choose another password"),
        fmt::format(
            R"(<form method="post"><label>{}<input name="password" type="password" minlength="{}"
autocomplete="new-password" required></label><button>{}</button></form>)",
            Speak(call, "Contraseña nueva, de al menos 8 caracteres", "New password, at least 8 characters"),
            SHORTEST_PASSWORD, Speak(call, "Guardar", "Save")));
}

void ChangePassword(Call& call, Service& service) {
    const auto form = call.ReadForm();
    if (!form) return;
    if (!IsGoodPassword(form->Get("password"))) {
        return RefusePage(
            call, 400, Speak(call, "Contraseña no válida", "This password won't do"),
            Speak(call, "Debe tener al menos 8 caracteres.", "It must have at least 8 characters."));
    }
    const std::string hash = HashPassword(form->Get("password"), service.options.passwordPasses);
    Database::Transaction transaction(service.database);
    const auto link = service.database.First(
        "DELETE FROM password_links WHERE token_hash = ? AND expires > ? RETURNING account",
        {Fingerprint(call.Part(1)), Now()});
    if (!link) {
        return RefusePage(call, 404, Speak(call, "Enlace caducado", "This link has expired"),
                          Speak(call, "Pide otro enlace para cambiar tu contraseña.",
                                "Ask for another link to change your password."));
    }
    SetPassword(service, link->Number(0), hash);
    transaction.Commit();
    ReplyPage(
        call, Speak(call, "Contraseña cambiada", "Password changed"),
        Speak(call, "<p>Ya puedes iniciar sesión con ella.</p>", "<p>You can sign in with it now.</p>"));
}

// --- Support ---

void AskForMessage(Call& call, Service&) {
    ReplyPage(call, Speak(call, "Soporte técnico", "Technical support"),
              fmt::format(R"(<form method="post">
<label>E-mail<input name="email" type="email" value="{}" autocomplete="email" required></label>
<label>{}<input name="subject" value="{}" required></label>
<label>{}<textarea name="message" rows="5"></textarea></label><button>{}</button></form>)",
                          EscapeHtml(call.Query("email")), Speak(call, "Asunto", "Subject"),
                          EscapeHtml(call.Query("subject")), Speak(call, "Mensaje", "Message"),
                          Speak(call, "Enviar", "Send")));
}

void SendMessage(Call& call, Service& service) {
    const auto form = call.ReadForm();
    if (!form) return;
    const std::string email = form->Get("email"), message = form->Get("message");
    if (!IsEmail(email) || !IsOneLine(form->Get("subject")) || message.size() > 100 * LONGEST_TEXT) {
        return RefusePage(call, 400, Speak(call, "No se ha enviado", "Not sent"),
                          Speak(call, "Revisa el e-mail y acorta el mensaje.",
                                "Check the e-mail and shorten the message."));
    }
    Mail(service, "soporte@zelmora.local", form->Get("subject"), email + ": " + message);
    ReplyPage(call, Speak(call, "Mensaje enviado", "Message sent"),
              Speak(call, "<p>Gracias. Te responderemos por e-mail.</p>",
                    "<p>Thank you. We will answer by e-mail.</p>"));
}

}  // namespace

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

// The application leaves a note of its language; without one the browser's counts, as it does there.
static bool ReadsSpanish(const Call& call) {
    const std::string notes = call.Header("Cookie"), name = "language=";
    const size_t note = notes.find(name);
    const std::string language =
        note == std::string::npos ? call.Header("Accept-Language") : notes.substr(note + name.size());
    return language.empty() || language.starts_with("es");
}

std::string Speak(const Call& call, const std::string& spanish, const std::string& english) {
    return ReadsSpanish(call) ? spanish : english;
}

void ReplyPage(Call& call, const std::string& title, const std::string& content) {
    call.SetHeader("Cache-Control", "no-store");
    call.SetHeader("Referrer-Policy", "no-referrer");  // the address may hold a link's secret
    call.Reply(fmt::format(PAGE, title, content, Speak(call, "es", "en")), "text/html; charset=utf-8");
}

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
