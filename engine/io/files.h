// The application's own files, by relative names such as "projects/flat.scene".
#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/host.h"

namespace engine {

// A name that could lead out of its folder names no file: reading gives nothing, writing and deleting fail.
class Files {
public:
    static std::optional<Bytes> Read(Folder folder, std::string_view name);
    static std::optional<std::string> ReadText(Folder folder, std::string_view name);
    // Whole or not at all.
    static bool Write(Folder folder, std::string_view name, const Bytes& content);
    static bool WriteText(Folder folder, std::string_view name, std::string_view text);
    static bool Delete(Folder folder, std::string_view name);  // a file, or a folder with all in it
    // All files below a folder, by their whole names and in alphabetic order; everything when it is empty.
    static std::vector<std::string> List(Folder folder, std::string_view below = {});

    // The name in its one plain form; nothing when it is unsound.
    static std::optional<std::string> PlainName(std::string_view name);
};

}  // namespace engine
