// Uses the browser's services from C++ and says in the console what came of it; services.test.ts reads that.
#include <fmt/format.h>

#include "engine/io/files.h"
#include "engine/io/http.h"
#include "engine/object/scene.h"
#include "engine/packer.h"
#include "engine/time/log.h"
#include "web/host/run.h"

using engine::Bytes;
using engine::Files;
using engine::Folder;
using engine::Host;
using engine::Http;
using engine::Log;

static Bytes ToBytes(std::string_view text) {
    return {text.begin(), text.end()};
}

// What an earlier visit has left, then new things for the next one.
static void UseStorage() {
    // The reading line has to stand before the writes below. On a first visit it gives the four
    // fallbacks, later what the last visit left behind.
    engine::Storage& storage = Host::Current().storage;
    Log::Info(fmt::format("kept: {}, {}, {}, {}",
                          Files::ReadText(Folder::Persistent, "a/b").value_or("no file"),
                          Files::ReadText(Folder::Temporary, "a/b").value_or("no file"),
                          storage.Preference("colour").value_or("no preference"),
                          storage.Secret("token").value_or("no secret")));
    Files::WriteText(Folder::Persistent, "a/b", "Salón");
    Files::WriteText(Folder::Persistent, "a/c", "deleted");
    Files::Delete(Folder::Persistent, "a/c");
    Files::WriteText(Folder::Temporary, "a/b", "temporary");
    storage.SetPreference("colour", "teja");
    storage.SetSecret("token", "very secret");
    Bytes large(100'000);
    // The cast keeps the low eight bits, so i = 37 gives 259 - 256 = 3. As 7 is odd, the pattern
    // repeats after 256 bytes, and shifted or zeroed contents would not compare equal.
    for (size_t i = 0; i < large.size(); ++i) large[i] = static_cast<uint8_t>(i * 7);
    Files::Write(Folder::Temporary, "large", large);
    Files::Write(Folder::Temporary, "larger", Bytes(64 << 20));  // leaves no room for others in the page
    // Read while "larger" still exists, since deleting that first would take away the pressure
    // this line is about.
    Log::Info(fmt::format("large file: {}", Files::Read(Folder::Temporary, "large") == large));
    Files::Delete(Folder::Temporary, "larger");
    Log::Info(fmt::format("now: {}, {}", fmt::join(Files::List(Folder::Persistent), " "),
                          Files::ReadText(Folder::Temporary, "a/b").value_or("no file")));
}

// Sends one request with half a second to answer and logs its end under the given name. The
// callbacks hold copies of the name, because they may run after this function has returned and the
// reference is gone.
static void Ask(const std::string& name, engine::HttpRequest request, bool cancel = false) {
    request.timeout = 0.5;
    const auto number = Http::Send(
        std::move(request),
        [name](const engine::HttpAnswer& answer) {
            // Indexed by the number of the outcome, so the order here has to follow that of the
            // enumeration, and a new outcome needs its own text.
            constexpr const char* OUTCOMES[] = {"answered", "no connection", "timed out", "cancelled"};
            Log::Info(fmt::format("{}: {} {} {}", name, OUTCOMES[static_cast<int>(answer.outcome)],
                                  answer.status, std::string(answer.body.begin(), answer.body.end())));
        },
        [name](float share, const Bytes& begun) {
            // Calls with a smaller share say nothing, so the log does not depend on how many
            // pieces the answer comes in.
            if (share == 1)
                Log::Info(fmt::format("all received: {} {}", name, std::string(begun.begin(), begun.end())));
        });
    if (cancel) Host::Current().network.Cancel(number);
}

static void UseNetwork() {
    engine::HttpRequest echo = Http::Raw("PATCH", "/echo", ToBytes("ñ"));
    echo.headers = {{"token", "abc"}};
    Ask("echo", echo);
    Ask("missing", Http::Get("/missing"));
    Ask("silent", Http::Get("/silent"));
    // Same address as "silent", but cancelled right after sending, so a different outcome comes
    // from the cancelling alone.
    Ask("cancelled", Http::Get("/silent"), true);
    Ask("nobody", Http::Get("http://localhost:9/"));
    engine::HttpRequest large = Http::Get("/large");
    large.largestAnswer = 1000;
    Ask("large", large);
}

static void UseDevice() {
    engine::Device& device = Host::Current().device;
    // One repeated letter packs to a tiny part of its size, which makes the bound of 1000 below a
    // wide one.
    const Bytes plain(100'000, 'x');
    const Bytes packed = device.Gzip(plain);
    Bytes damaged = packed, lying = packed;
    // A gzip file ends with four bytes of checksum and four of length, lowest byte first. The
    // sixth from the end is in the checksum, so the packed data itself stays intact.
    damaged[damaged.size() - 6] ^= 1;
    // The length 100,000 is 0x000186A0, and its 01 stands second from the end. Zeroing that leaves
    // 0x86A0, or 34,464.
    lying[lying.size() - 2] = 0;  // announces fewer bytes than there are
    // The limits try both sides of the edge: 100,000 is exactly the unpacked size, 99,999 is one
    // byte short of it.
    Log::Info(fmt::format(
        "gzip: {} {} {} {} {}", packed.size() < 1000, device.Gunzip(packed, plain.size()) == plain,
        device.Gunzip(packed, plain.size() - 1).has_value(), device.Gunzip(damaged, plain.size()).has_value(),
        device.Gunzip(lying, plain.size()).has_value()));

    // The callback copies the plain bytes, as it may run after this function has ended. The device
    // is the host's own object and no local, so a reference to it will do.
    engine::Packer::Current().Gzip(plain, [&device, plain](const Bytes& beside) {
        Log::Info(fmt::format("packed: {}", device.Gunzip(beside, plain.size()) == plain));
    });
    // The outer lambda may refer to the local bytes because it is called only within this
    // function, while the inner one takes a copy for later. The name is a pointer to a literal,
    // which stays valid.
    const auto unpack = [&plain](const char* name, const Bytes& file, size_t limit) {
        engine::Packer::Current().Gunzip(file, limit, [name, plain](const std::optional<Bytes>& beside) {
            Log::Info(fmt::format("{}: {}", name, !beside ? "nothing" : *beside == plain ? "all" : "wrong"));
        });
    };
    unpack("whole", packed, plain.size());
    unpack("too large", packed, plain.size() - 1);
    unpack("damaged", damaged, plain.size());
    unpack("lying", lying, plain.size());

    const engine::Culture culture = device.UserCulture();
    Log::Info(fmt::format("culture: {} {}{} {}", culture.language, culture.decimalPoint, culture.groupMark,
                          culture.datePattern));
    device.MakePdf(R"json({"content": "Presupuesto", "footer": "{page}/{pages}"})json", [](const Bytes& pdf) {
        // A PDF starts with the five characters "%PDF-". The minimum keeps the range inside a
        // shorter or empty result.
        Log::Info(
            fmt::format("pdf: {}", std::string(pdf.begin(), pdf.begin() + std::min<size_t>(5, pdf.size()))));
    });
}

// Says when the page is hidden, that frames go on then, and writes something at the last moment.
class Witness : public engine::Component {
public:
    void OnPaused(bool paused) override {
        Log::Info(paused ? "hidden" : "shown again");
        isHidden = paused;
    }
    void OnFrame() override {
        if (isHidden) Log::Info("a frame while hidden");
    }
    // Replaces the "teja" stored at the start, so the next visit's "kept" line tells whether this
    // late write arrived.
    void OnQuitting() override { Host::Current().storage.SetPreference("colour", "oliva"); }

private:
    bool isHidden = false;
};

int main() {
    web::Run([] {
        engine::Scene::Make<Witness>("Witness");
        UseStorage();
        UseNetwork();
        UseDevice();
    });
}
