#include "engine/io/files.h"

#include <algorithm>

namespace engine {

std::optional<Bytes> Files::Read(Folder folder, std::string_view name) {
    const auto plain = PlainName(name);
    return plain ? Host::Current().storage.Read(folder, *plain) : std::nullopt;
}

std::optional<std::string> Files::ReadText(Folder folder, std::string_view name) {
    const auto content = Read(folder, name);
    if (!content) return {};
    return std::string(content->begin(), content->end());
}

bool Files::Write(Folder folder, std::string_view name, const Bytes& content) {
    const auto plain = PlainName(name);
    return plain && Host::Current().storage.Write(folder, *plain, content);
}

bool Files::WriteText(Folder folder, std::string_view name, std::string_view text) {
    return Write(folder, name, Bytes(text.begin(), text.end()));
}

bool Files::Delete(Folder folder, std::string_view name) {
    const auto plain = PlainName(name);
    return plain && Host::Current().storage.Delete(folder, *plain);
}

std::vector<std::string> Files::List(Folder folder, std::string_view below) {
    const auto plain = below.empty() ? std::string() : PlainName(below);
    return plain ? Host::Current().storage.List(folder, *plain) : std::vector<std::string>();
}

std::optional<std::string> Files::PlainName(std::string_view name) {
    // Colons and backslashes have a meaning on some systems, and files move between them.
    const auto isForbidden = [](char c) {
        return static_cast<unsigned char>(c) < ' ' || c == '\x7F' || c == '\\' || c == ':';
    };
    if (name.starts_with('/') || std::any_of(name.begin(), name.end(), isForbidden)) return {};
    std::string plain;
    for (size_t start = 0; start < name.size();) {
        const size_t end = std::min(name.find('/', start), name.size());
        const std::string_view part = name.substr(start, end - start);
        start = end + 1;
        if (part == "..") return {};
        if (part.empty() || part == ".") continue;
        if (!plain.empty()) plain += '/';
        plain += part;
    }
    return plain.empty() ? std::nullopt : std::optional(plain);
}

}  // namespace engine
