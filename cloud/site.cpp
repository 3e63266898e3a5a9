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
<html lang="es"><head><meta charset="utf-8"><meta name="viewport" content="width=device-width">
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

void ShowAbout(Call& call, Service&) {
    ReplyPage(call, "Acerca de Zelmora",
              "<p>Diseña tu casa a escala y amuéblala con productos reales, desde el navegador.</p>"
              "<p><a href=\"/site/condiciones/\">Condiciones de uso y privacidad</a></p>"
              "<p><a href=\"/site/soporteform/\">Soporte técnico</a></p>");
}

void ShowConditions(Call& call, Service&) {
    ReplyPage(
        call, "Condiciones de uso y privacidad",
        "<p>Este servicio funciona en este equipo. Tus proyectos, tu nombre y tu e-mail se guardan en la "
        "carpeta de datos del servicio y no salen de él.</p>"
        "<p>Tu contraseña se guarda cifrada. Puedes pedir otra, o que se borre tu cuenta, desde el "
        "formulario de soporte.</p>"
        "<p>Los proyectos son tuyos. Los precios y las medidas del catálogo son orientativos.</p>");
}

void AskForLink(Call& call, Service&) {
    ReplyPage(call, "¿Has olvidado tu contraseña?",
              R"(<p>Escribe tu e-mail y te enviaremos un enlace para elegir otra.</p><form method="post">
<label>E-mail<input name="email" type="email" required></label><button>Enviar enlace</button></form>)");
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
        Mail(service, form->Get("email"), "Cambia tu contraseña",
             service.address + "/site/requestpassw/" + token);
    }
    ReplyPage(
        call, "Revisa tu correo",
        "<p>Si hay una cuenta con ese e-mail, recibirás un enlace para elegir otra contraseña.</p>"
        "<p>En este equipo los correos se guardan en la carpeta <b>mail</b> de los datos del servicio.</p>");
}

void AskForPassword(Call& call, Service&) {
    ReplyPage(
        call, "Elige otra contraseña",
        R"(<form method="post"><label>Contraseña nueva<input name="password" type="password" minlength="8" required>
</label><button>Guardar</button></form>)");
}

void ChangePassword(Call& call, Service& service) {
    const auto form = call.ReadForm();
    if (!form) return;
    if (!IsGoodPassword(form->Get("password"))) {
        return RefusePage(call, 400, "Contraseña no válida", "Debe tener al menos 8 caracteres.");
    }
    const std::string hash = HashPassword(form->Get("password"), service.options.passwordPasses);
    Database::Transaction transaction(service.database);
    const auto link = service.database.First(
        "DELETE FROM password_links WHERE token_hash = ? AND expires > ? RETURNING account",
        {Fingerprint(call.Part(1)), Now()});
    if (!link)
        return RefusePage(call, 404, "Enlace caducado", "Pide otro enlace para cambiar tu contraseña.");
    SetPassword(service, link->Number(0), hash);
    transaction.Commit();
    ReplyPage(call, "Contraseña cambiada", "<p>Ya puedes iniciar sesión con ella.</p>");
}

void AskForMessage(Call& call, Service&) {
    ReplyPage(call, "Soporte técnico",
              fmt::format(R"(<form method="post">
<label>E-mail<input name="email" type="email" value="{}" required></label>
<label>Asunto<input name="subject" value="{}" required></label>
<label>Mensaje<textarea name="message" rows="5"></textarea></label><button>Enviar</button></form>)",
                          EscapeHtml(call.Query("email")), EscapeHtml(call.Query("subject"))));
}

void SendMessage(Call& call, Service& service) {
    const auto form = call.ReadForm();
    if (!form) return;
    const std::string email = form->Get("email"), message = form->Get("message");
    if (!IsEmail(email) || !IsOneLine(form->Get("subject")) || message.size() > 100 * LONGEST_TEXT) {
        return RefusePage(call, 400, "No se ha enviado", "Revisa el e-mail y acorta el mensaje.");
    }
    Mail(service, "soporte@zelmora.local", form->Get("subject"), email + ": " + message);
    ReplyPage(call, "Mensaje enviado", "<p>Gracias. Te responderemos por e-mail.</p>");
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

void ReplyPage(Call& call, const std::string& title, const std::string& content) {
    call.SetHeader("Cache-Control", "no-store");
    call.SetHeader("Referrer-Policy", "no-referrer");  // the address may hold a link's secret
    call.Reply(fmt::format(PAGE, title, content), "text/html; charset=utf-8");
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
