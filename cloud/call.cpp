#include "cloud/call.h"

#include <fcntl.h>
#include <sys/stat.h>
#include <unistd.h>

#include <memory>

#include "cloud/listener.h"

namespace cloud {

namespace {

constexpr uint64_t TEXT_LIMIT = 8 << 20;  // a form or a document
constexpr size_t DEEPEST_JSON = 64;

std::optional<std::string> DecodeField(std::string_view text) {
    const auto digit = [](char letter) {
        if (letter >= '0' && letter <= '9') return letter - '0';
        letter |= 0x20;
        return letter >= 'a' && letter <= 'f' ? letter - 'a' + 10 : -1;
    };
    std::string decoded;
    for (size_t i = 0; i < text.size(); ++i) {
        if (text[i] == '+') {
            decoded += ' ';
        } else if (text[i] != '%') {
            decoded += text[i];
        } else {
            if (i + 2 >= text.size() || digit(text[i + 1]) < 0 || digit(text[i + 2]) < 0) return std::nullopt;
            decoded += static_cast<char>(digit(text[i + 1]) * 16 + digit(text[i + 2]));
            i += 2;
        }
    }
    return decoded;
}

std::optional<Form> ParseForm(std::string_view text) {
    Form::Fields fields;
    while (!text.empty()) {
        const std::string_view field = text.substr(0, text.find('&'));
        text.remove_prefix(std::min(text.size(), field.size() + 1));
        if (field.empty()) continue;
        const size_t equals = field.find('=');
        auto name = DecodeField(field.substr(0, equals));
        auto value = DecodeField(equals == std::string_view::npos ? "" : field.substr(equals + 1));
        if (!name || !value) return std::nullopt;
        fields.emplace_back(std::move(*name), std::move(*value));
    }
    return Form(std::move(fields));
}

bool IsUtf8(const std::string& text) {
    try {
        (void)nlohmann::json(text).dump();
        return true;
    } catch (const nlohmann::json::type_error&) {
        return false;
    }
}

}  // namespace

std::optional<nlohmann::ordered_json> ParseJson(const std::string& text) {
    size_t depth = 0, deepest = 0;
    bool isInText = false;
    for (size_t i = 0; i < text.size(); ++i) {
        const char letter = text[i];
        if (isInText) {
            if (letter == '\\') ++i;
            if (letter == '"') isInText = false;
        } else if (letter == '"') {
            isInText = true;
        } else if (letter == '[' || letter == '{') {
            deepest = std::max(deepest, ++depth);
        } else if ((letter == ']' || letter == '}') && depth > 0) {
            --depth;
        }
    }
    if (deepest > DEEPEST_JSON) return std::nullopt;
    auto json = nlohmann::ordered_json::parse(text, nullptr, false);
    if (json.is_discarded()) return std::nullopt;
    return json;
}

std::string Form::Get(const std::string& name) const {
    for (const auto& [key, value] : fields) {
        if (key == name) return value;
    }
    return "";
}

std::string Call::Origin() const {
    return "http://" + Header("Host");
}

bool Call::ReadBytes(uint64_t limit, const std::function<bool(const char*, size_t)>& receive) {
    const auto length = BodyLength(request);
    if (length && *length > limit) {
        Refuse(413, "The body is too large");
        return false;
    }
    if (request.is_multipart_form_data()) {
        Refuse(415, "Send the bytes themselves or an URL-encoded form");
        return false;
    }
    if (*length == 0 && !request.has_header("Transfer-Encoding")) return true;

    uint64_t received = 0;
    bool isStored = true;
    const bool complete = (*body)([&](const char* data, size_t size) {
        received += size;
        if (received > limit) return false;
        return isStored = receive(data, size);
    });
    if (complete) return true;
    if (received > limit) {
        Refuse(413, "The body is too large");
    } else if (!isStored) {
        Refuse(507, "There is no room to store this");
    } else {
        Refuse(400, "The body ended early");
    }
    return false;
}

std::optional<std::string> Call::ReadText(uint64_t limit) {
    std::string text;
    const bool complete = ReadBytes(limit, [&](const char* data, size_t size) {
        text.append(data, size);
        return true;
    });
    if (!complete) return std::nullopt;
    return text;
}

std::optional<Form> Call::ReadForm() {
    const auto text = ReadText(TEXT_LIMIT);
    if (!text) return std::nullopt;
    auto form = ParseForm(*text);
    if (form) {
        for (const auto& [name, value] : form->All()) {
            if (IsUtf8(name) && IsUtf8(value)) continue;
            form.reset();
            break;
        }
    }
    if (!form) Refuse(400, "This is no URL-encoded form in UTF-8");
    return form;
}

std::optional<nlohmann::ordered_json> Call::ReadJson() {
    const auto text = ReadText(TEXT_LIMIT);
    if (!text) return std::nullopt;
    auto json = ParseJson(*text);
    if (!json) Refuse(400, "This is no sound JSON");
    return json;
}

void Call::Reply(const nlohmann::ordered_json& json) {
    Reply(json.dump(), "application/json");
}

// A provider instead of a plain body: httplib would squeeze a body at the highest level, which takes seconds
// for a catalogue and gains nothing on this computer.
void Call::Reply(std::string text, const std::string& type) {
    const auto shared = std::make_shared<const std::string>(std::move(text));
    response.set_content_provider(shared->size(), type,
                                  [shared](size_t offset, size_t length, httplib::DataSink& sink) {
                                      return sink.write(shared->data() + offset, length);
                                  });
}

void Call::ReplyFile(const std::filesystem::path& path, const std::string& type) {
    const int handle = open(path.c_str(), O_RDONLY | O_CLOEXEC);
    struct stat about {};
    if (handle < 0 || fstat(handle, &about) != 0 || !S_ISREG(about.st_mode)) {
        if (handle >= 0) close(handle);
        return Refuse(404, "There is no such file");
    }
    const auto provide = [handle](size_t offset, size_t length, httplib::DataSink& sink) {
        char buffer[65536];
        const ssize_t count =
            pread(handle, buffer, std::min(length, sizeof buffer), static_cast<off_t>(offset));
        return count > 0 && sink.write(buffer, static_cast<size_t>(count));
    };
    response.set_content_provider(static_cast<size_t>(about.st_size), type, provide,
                                  [handle](bool) { close(handle); });
}

void Call::Refuse(int status, const std::string& reason) {
    response.status = status;
    if (BodyLength(request).value_or(UINT64_MAX) > SMALL_BODY) SetHeader("Connection", "close");
    Reply(nlohmann::ordered_json{{"error", reason}});
}

}  // namespace cloud
