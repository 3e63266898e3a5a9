// What the engine needs of every machine. What only some can do stands in headers beside it.
// A host implements these four services, makes an Engine with them, calls its Frame() and passes it what
// people do.
#pragma once

#include <cstdint>
#include <functional>
#include <optional>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "engine/math/shapes.h"

namespace engine {

class CommandBuffer;
using Bytes = std::vector<uint8_t>;

// --- What people see ---

struct ScreenShape {
    Vector2 size;          // in interface units (a browser's pixels)
    Rect safeArea;         // what neither notch nor home bar covers, from the lower left
    float pixelRatio = 1;  // physical pixels per unit
    float keyboard = 0;    // the height that a phone's keyboard takes below it
};

struct TextStyle {
    float size = 14;
    float lineHeight = 0;  // 0: the font's own
    int weight = 400;      // 300 to 800
    int heading = 0;       // its level as a title, from 1; 0: none
};

// Pixels from the lower left, four bytes each: red, green, blue, opacity.
struct Picture {
    int width = 0, height = 0;
    Bytes pixels;
};

class Display {
public:
    virtual ~Display() = default;
    virtual ScreenShape Shape() = 0;
    // In a window that gets smaller than this, people move what is shown about. One that is smaller from the
    // beginning stays as it is.
    virtual void KeepRoom(Vector2 /*least*/) {}
    // What changed in the scene since the last call, in the words of graphics/draw_commands.h; then a picture
    // of it. Nothing has changed when the buffer is empty: the last picture stands.
    virtual void Draw(const CommandBuffer& changes) = 0;
    // What changed in the interface, in the words of ui/interface_commands.h.
    virtual void ShowInterface(const CommandBuffer& changes) = 0;
    // What a camera sees at this moment, of which the same words tell. On the screen nothing changes.
    virtual Picture Capture(const CommandBuffer& camera, int width, int height) = 0;
    // The kinds of compressed texture that the GPU reads as they are: bit n stands for BlockFormat n.
    virtual uint32_t BlockFormats() { return 0; }
    // The room a text takes when its lines may be `width` long; 0: one line.
    virtual Vector2 MeasureText(std::string_view text, const TextStyle& style, float width) = 0;
};

// --- The network ---

struct HttpRequest {
    std::string verb = "GET";
    std::string url;  // one that begins with a slash belongs to the server that the application came from
    std::vector<std::pair<std::string, std::string>> headers;
    Bytes body;
    double timeout = 10;                // seconds in which nothing moves: a slow transfer may take its time
    size_t largestAnswer = 512u << 20;  // a longer one counts as no connection
};

struct HttpAnswer {
    // No connection: also one that broke off, or whose certificate is not to be trusted.
    enum class Outcome { Answered, NoConnection, TimedOut, Cancelled };
    Outcome outcome = Outcome::NoConnection;
    int status = 0;  // only when answered
    std::vector<std::pair<std::string, std::string>> headers;
    Bytes body;
    std::string error;  // for the log
};

// The share of an answer that has come, 0 to 1, or 0 when nobody knows how long it is; and what its body begins
// with, as far as the host can already tell.
using HttpProgress = std::function<void(float share, const Bytes& begun)>;

class Network {
public:
    virtual ~Network() = default;
    // Calls back only from within Deliver().
    virtual uint64_t Send(const HttpRequest& request, std::function<void(HttpAnswer)> onAnswer,
                          HttpProgress onProgress) = 0;
    virtual void Cancel(uint64_t request) = 0;
    // Everything else that calls back later, such as a picked file, does so here too.
    virtual void Deliver() = 0;
};

// --- What stays ---

enum class Folder { Persistent, Temporary };

// Names are relative paths that have been checked: they never leave their folder.
class Storage {
public:
    virtual ~Storage() = default;
    virtual std::optional<Bytes> Read(Folder folder, const std::string& name) = 0;
    // Whole or not at all; false when there is no room.
    virtual bool Write(Folder folder, const std::string& name, const Bytes& content) = 0;
    virtual bool Delete(Folder folder, const std::string& name) = 0;  // a file, or a folder with all in it
    // All files below a folder, by their whole names and in alphabetic order; everything when it is empty.
    virtual std::vector<std::string> List(Folder folder, const std::string& below) = 0;

    virtual std::optional<std::string> Preference(const std::string& key) = 0;
    // No value deletes it.
    virtual bool SetPreference(const std::string& key, std::optional<std::string> value) = 0;
    // Secrets are stored encrypted, and neither logged nor found among the preferences.
    virtual std::optional<std::string> Secret(const std::string& key) = 0;
    virtual bool SetSecret(const std::string& key, std::optional<std::string> value) = 0;
};

// --- The device ---

struct PickedFile {
    std::string name;
    Bytes content;
};

struct ShareContent {
    std::string subject, text, address;
    std::optional<PickedFile> file;
};

struct MemoryFigures {  // in whole megabytes; 0 where the device doesn't tell
    int allocated = 0, reserved = 0, reservedUnused = 0, physical = 0;
};

// How people here write numbers and dates.
struct Culture {
    std::string language = "es";  // two letters
    char decimalPoint = ',', groupMark = '.';
    std::string datePattern = "dd/MM/yyyy";
};

enum class PickCount { One, Several };

class Device {
public:
    virtual ~Device() = default;
    virtual double Now() = 0;  // seconds, never backwards
    virtual Culture UserCulture() = 0;
    virtual MemoryFigures Memory() = 0;
    virtual bool IsHandheld() = 0;  // a phone or a tablet
    // The mouse's own arrow over the scene; off while the application draws a symbol in its place.
    virtual void ShowPointer(bool isShown) = 0;

    // Answers none when the user changes their mind. `kinds` as in "image/png,image/jpeg" or ".pdf".
    virtual void PickFiles(const std::string& kinds, PickCount count,
                           std::function<void(std::vector<PickedFile>)> onPicked) = 0;
    virtual void SaveFile(const PickedFile& file) = 0;  // offers it as a download
    virtual void Share(const ShareContent& content, std::function<void(bool)> onShared) = 0;
    virtual void CopyText(const std::string& text) = 0;
    virtual void OpenAddress(const std::string& httpAddress) = 0;  // does nothing for other kinds of address
    virtual void Vibrate(int milliseconds) = 0;

    virtual Bytes Gzip(const Bytes& plain) = 0;
    // Nothing for damaged data, or when more than `limit` bytes would come out.
    virtual std::optional<Bytes> Gunzip(const Bytes& packed, size_t limit) = 0;
    // Makes a PDF from a pdfmake document definition in JSON; empty when that has failed. In its header and
    // footer {page} and {pages} stand for numbers.
    virtual void MakePdf(const std::string& definition, std::function<void(Bytes)> onMade) = 0;
};

struct Host {
    Display& display;
    Network& network;
    Storage& storage;
    Device& device;

    // The host of the running engine.
    static Host& Current() { return *current; }
    static inline Host* current = nullptr;
};

}  // namespace engine
