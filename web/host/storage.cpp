/*
 * Leaves all storing to the page and keeps no copy here, so each call asks the page anew and has
 * its result on return. Bytes that come back are owned and deleted by the helpers of border.h. A
 * null address means that there is nothing, which differs from an entry that is empty.
 */
#include "web/host/storage.h"

#include <emscripten.h>

#include "web/host/border.h"

using engine::Bytes;

EM_JS(Bytes*, PageRead, (int folder, const char* name),
      { return Module.page.readFile(folder, UTF8ToString(name)); })
EM_JS(bool, PageWrite, (int folder, const char* name, const uint8_t* content, size_t size),
      { return Module.page.writeFile(folder, UTF8ToString(name), content, size); })
EM_JS(bool, PageDelete, (int folder, const char* name),
      { return Module.page.deleteFile(folder, UTF8ToString(name)); })
EM_JS(Bytes*, PageList, (int folder, const char* below),
      { return Module.page.listFiles(folder, UTF8ToString(below)); })
// Text goes over with its length, since it may contain anything. A null address deletes the entry.
EM_JS(Bytes*, PageGetText, (int secret, const char* key),
      { return Module.page.getText(secret, UTF8ToString(key)); })
EM_JS(bool, PageSetText, (int secret, const char* key, const char* value, size_t length),
      { return Module.page.setText(secret, UTF8ToString(key), value, length); })

namespace web {

// Cross as 0 and 1 in the parameter `secret`, so the order is part of the agreement with the page.
enum TextStore { PREFERENCES, SECRETS };

static bool SetText(TextStore store, const std::string& key, const std::optional<std::string>& value) {
    // An empty text still has an address, with length 0, and is kept as an entry; only a missing
    // value sends null.
    return PageSetText(store, key.c_str(), value ? value->data() : nullptr, value ? value->size() : 0);
}

std::optional<Bytes> Storage::Read(engine::Folder folder, const std::string& name) {
    // The folder crosses as its number in the enum, so reordering engine::Folder would change
    // which folder the page uses.
    return OptionalBytes(PageRead(static_cast<int>(folder), name.c_str()));
}

bool Storage::Write(engine::Folder folder, const std::string& name, const Bytes& content) {
    return PageWrite(static_cast<int>(folder), name.c_str(), content.data(), content.size());
}

bool Storage::Delete(engine::Folder folder, const std::string& name) {
    return PageDelete(static_cast<int>(folder), name.c_str());
}

std::vector<std::string> Storage::List(engine::Folder folder, const std::string& below) {
    std::vector<std::string> names;
    std::string name;
    // Each name must end in a line break: "a\nb\n" gives "a" and "b", while anything after the
    // last break is dropped. An empty list has to come as empty bytes, not as null, since Text
    // reads them unchecked.
    for (const char letter : Text(PageList(static_cast<int>(folder), below.c_str()))) {
        if (letter != '\n') {
            name += letter;
            continue;
        }
        // Moves the name out and leaves an empty one for the next.
        names.push_back(std::exchange(name, {}));
    }
    return names;
}

std::optional<std::string> Storage::Preference(const std::string& key) {
    // The key crosses up to its first zero byte, while the value comes back as Bytes with a length
    // and may contain zeros.
    return OptionalText(PageGetText(PREFERENCES, key.c_str()));
}

bool Storage::SetPreference(const std::string& key, std::optional<std::string> value) {
    return SetText(PREFERENCES, key, value);
}

std::optional<std::string> Storage::Secret(const std::string& key) {
    return OptionalText(PageGetText(SECRETS, key.c_str()));
}

bool Storage::SetSecret(const std::string& key, std::optional<std::string> value) {
    return SetText(SECRETS, key, value);
}

}  // namespace web
