/*
 * Checks what a request carries and fills in its answer. Refuse, ReplyFile and the Reply for JSON
 * all end in the Reply that takes a text, which sets the headers of the type and replaces whatever
 * text or file was there, so the last reply counts. That Reply leaves the status alone, so one set
 * before it stays. Pack works on the finished answer and therefore comes after all of them.
 */
#include "cloud/call.h"

#include <algorithm>

#include "cloud/gzip.h"
#include "cloud/secrets.h"

namespace cloud {

namespace {

constexpr size_t DEEPEST_JSON = 64, MOST_MEMBERS = 500;
constexpr size_t ONE_PACKET = 1400;  // bytes; less arrives no sooner when it is packed
// Pages run what came from here and nothing that was written into them, and nobody shows them in a frame.
constexpr const char* PAGE_POLICY =
    "default-src 'self'; script-src 'self' 'wasm-unsafe-eval'; style-src 'self' 'unsafe-inline'; "
    "img-src 'self' blob: data:; font-src 'self' data:; connect-src 'self' blob: data:; "
    "worker-src 'self' blob:; object-src 'none'; base-uri 'none'; form-action 'self'; frame-ancestors 'none'";

// Looks at the signs alone, before anything is built of the text.
bool IsModest(const std::string& text) {
    // The bottom entry stands for what is outside all brackets and is never popped, so back()
    // exists even when a text closes more than it opened. It counts for the depth too: 63 open
    // brackets make 64 entries and pass, one more makes 65 and fails.
    std::vector<size_t> members{0};  // of the objects that are open
    bool isInText = false;
    for (size_t i = 0; i < text.size(); ++i) {
        const char letter = text[i];
        if (isInText) {
            if (text.compare(i, 6, "\\u0000") == 0) return false;  // SQLite ends a text there
            if (letter == '\\') ++i;
            if (letter == '"') isInText = false;
        } else if (letter == '"') {
            isInText = true;
        } else if (letter == '[' || letter == '{') {
            members.push_back(0);
            if (members.size() > DEEPEST_JSON) return false;
        } else if ((letter == ']' || letter == '}') && members.size() > 1) {
            members.pop_back();
        } else if (letter == ':' && ++members.back() > MOST_MEMBERS) {
            // The 501st colon of one object ends the look. Elements of arrays aren't counted.
            return false;
        }
    }
    // Brackets of the wrong kind or left open get this far; the parser turns them down.
    return true;
}

}  // namespace

std::optional<nlohmann::ordered_json> ParseJson(const std::string& text) {
    if (!IsModest(text)) return std::nullopt;
    // With exceptions off, the parser returns a discarded value for a broken text instead of
    // throwing.
    auto json = nlohmann::ordered_json::parse(text, nullptr, false);
    if (json.is_discarded()) return std::nullopt;
    return json;
}

std::string Call::Origin() const {
    return "http://" + Header("Host");
}

bool Call::Reads(std::string_view coding) const {
    return Header("Accept-Encoding").find(coding) != std::string::npos;
}

std::string Call::NewId() const {
    const std::string creation = Query("creation");
    if (creation.empty()) return RandomId();
    return Fingerprint(Header("token") + creation).substr(0, 24);  // the token makes it impossible to guess
}

std::optional<Form> Call::ReadForm() {
    auto form = Form::Parse(body);
    if (!form) Refuse(400, "This is no URL-encoded form in UTF-8 of up to 200 fields, each once");
    return form;
}

std::optional<nlohmann::ordered_json> Call::ReadJson() {
    auto json = ParseJson(body);
    if (!json) Refuse(400, "This is no sound JSON");
    return json;
}

// Strings in the JSON must be UTF-8, or dump() throws.
void Call::Reply(const nlohmann::ordered_json& json) {
    Reply(json.dump(), "application/json");
}

void Call::Reply(std::string text, const std::string& type) {
    isAnswered = true;
    SetHeader("Content-Type", type);
    SetHeader("X-Content-Type-Options", "nosniff");
    if (type.starts_with("text/html")) {
        SetHeader("Content-Security-Policy", PAGE_POLICY);
        SetHeader("X-Frame-Options", "DENY");
    }
    answer.text = std::move(text);
    // A file from an earlier reply would otherwise stay beside the new text.
    answer.file = nullptr;
}

void Call::ReplyFile(const std::filesystem::path& path, const std::string& type) {
    auto opened = OpenFile::Open(path);
    if (!opened) return Refuse(404, "There is no such file");
    // Has to come before the file is set, because Reply clears it.
    Reply("", type);
    answer.file = std::move(opened);
}

void Call::Refuse(int status, const std::string& reason) {
    SetStatus(status);
    Reply({{"error", reason}});
}

void Call::SetStatus(int status) {
    isAnswered = true;
    answer.status = status;
}

void Call::SetHeader(const std::string& name, const std::string& value) {
    // The comparison minds capitals, so a name must be spelt the same way each time to replace its
    // earlier value.
    const auto isSame = [&](const auto& header) { return header.first == name; };
    const auto present = std::find_if(answer.headers.begin(), answer.headers.end(), isSame);
    if (present == answer.headers.end()) {
        answer.headers.emplace_back(name, value);
    } else {
        present->second = value;
    }
}

// Texts: pictures and the like are packed already.
void Call::Pack() {
    const bool isText = std::any_of(answer.headers.begin(), answer.headers.end(), [](const auto& header) {
        const auto& [name, value] = header;
        return name == "Content-Type" && (value.starts_with("text/") || value == "application/json");
    });
    // An answer from a file has an empty text and so is left as it is. A text of 1400 bytes isn't
    // packed, one of 1401 is. Nothing here notices a text that is packed already, so this is
    // called once.
    if (!isText || answer.text.size() <= ONE_PACKET || !Reads("gzip")) return;
    answer.text = Gzip(answer.text);
    SetHeader("Content-Encoding", "gzip");
}

}  // namespace cloud
