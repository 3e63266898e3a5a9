/*
 * Passes what the engine asks of the device to the page's own object, Module.page. Simple
 * questions are answered within the call. For picking files, sharing, copying and making a PDF, a
 * function on the heap goes along as an address, and the page gives it back to one of the exported
 * functions at the end. These call it and delete it, so the page must answer exactly once: no
 * answer leaks it, a second one would use freed memory. The caller's callback does not run there
 * but waits in the network's queue for Deliver.
 */
#include "web/host/device.h"

#include <emscripten.h>
#include <emscripten/heap.h>
#include <unistd.h>

#include "web/host/border.h"
#include "web/host/network.h"

using engine::Bytes;

// Each question hands over a function that lives until the page answers it.
using OnDone = std::function<void(bool)>;
using OnMade = std::function<void(Bytes)>;
// One question with many answers: FilePicked adds a file each time and leaves the question alive,
// and AllFilesPicked ends it. If no file came before that, onPicked gets an empty list.
struct FileQuestion {
    std::vector<engine::PickedFile> files;  // as they come
    std::function<void(std::vector<engine::PickedFile>)> onPicked;
};

// Bytes that a page function returns belong to the caller here. Addresses that go the other way
// are borrowed: they may point into locals, as in Share, so the page must copy what it needs after
// the call.
EM_JS(Bytes*, PageCulture, (), { return Module.page.culture(); })
EM_JS(int, PagePhysicalMemory, (), { return Module.page.physicalMemory(); })
EM_JS(bool, PageIsHandheld, (), { return Module.page.isHandheld(); })
EM_JS(void, PageShowPointer, (bool isShown), { Module.page.showPointer(isShown); })
EM_JS(void, PagePickFiles, (const char* kinds, bool several, void* question),
      { Module.page.pickFiles(UTF8ToString(kinds), several, question); })
EM_JS(void, PageSaveFile, (const char* name, const uint8_t* content, size_t size),
      { Module.page.saveFile(UTF8ToString(name), content, size); })
EM_JS(void, PageShare,
      (const char* subject, const char* text, const char* address, const char* fileName,
       const uint8_t* content, size_t size, void* question),
      {
          Module.page.share(UTF8ToString(subject), UTF8ToString(text), UTF8ToString(address),
                            UTF8ToString(fileName), content, size, question);
      })
EM_JS(void, PageCopyText, (const char* text, void* question),
      { Module.page.copyText(UTF8ToString(text), question); })
EM_JS(void, PageOpenAddress, (const char* address), { Module.page.openAddress(UTF8ToString(address)); })
EM_JS(void, PageVibrate, (int milliseconds), { Module.page.vibrate(milliseconds); })
EM_JS(Bytes*, PageGzip, (const uint8_t* plain, size_t size), { return Module.page.gzip(plain, size); })
EM_JS(Bytes*, PageGunzip, (const uint8_t* packed, size_t size, size_t limit),
      { return Module.page.gunzip(packed, size, limit); })
EM_JS(void, PageMakePdf, (const char* definition, void* question),
      { Module.page.makePdf(UTF8ToString(definition), question); })

namespace web {

static constexpr int MEGABYTE = 1 << 20;

double Device::Now() {
    // From milliseconds to seconds: 1500 becomes 1.5.
    return emscripten_get_now() / 1000;
}

engine::Culture Device::UserCulture() {
    const std::string told = Text(PageCulture());  // such as "es,.dd/MM/yyyy"
    // Places are fixed: in the example 0 and 1 hold "es", 2 holds ",", 3 holds "." and the date
    // pattern starts at 4. The page must send at least four characters, or substr(4) throws.
    return {told.substr(0, 2), told[2], told[3], told.substr(4)};
}

// Asked for with every model and texture. How far the heap reaches is known at once, while counting what is
// free below would take longer the more there is.
engine::MemoryFigures Device::Memory() {
    // sbrk(0) gives the end of the part of the heap in use. Each figure is rounded down by itself:
    // with 10.5 of 16 megabytes reached, 10 are allocated and 5 unused, which do not add up to 16.
    const size_t reached = reinterpret_cast<size_t>(sbrk(0)), reserved = emscripten_get_heap_size();
    return {.allocated = static_cast<int>(reached / MEGABYTE),
            .reserved = static_cast<int>(reserved / MEGABYTE),
            .reservedUnused = static_cast<int>((reserved - reached) / MEGABYTE),
            .physical = PagePhysicalMemory()};
}

bool Device::IsHandheld() {
    return PageIsHandheld();
}

void Device::ShowPointer(bool isShown) {
    PageShowPointer(isShown);
}

void Device::PickFiles(const std::string& kinds, engine::PickCount count,
                       std::function<void(std::vector<engine::PickedFile>)> onPicked) {
    // Runs when the page has handed over the last file. It only queues the callback, so the
    // engine's code runs within a frame and not in the middle of an event of the page.
    const auto deliver = [this, onPicked](std::vector<engine::PickedFile> files) {
        network.DeliverLater([onPicked, files = std::move(files)] { onPicked(files); });
    };
    PagePickFiles(kinds.c_str(), count == engine::PickCount::Several, new FileQuestion{{}, deliver});
}

void Device::SaveFile(const engine::PickedFile& file) {
    PageSaveFile(file.name.c_str(), file.content.data(), file.content.size());
}

// Two functions in one another: the outer one lives on the heap and is called by Done, the inner
// one is queued with a copy of onDone and the result. The outer one keeps `this`, so the device
// must outlive open questions.
OnDone* Device::InTheNextFrame(OnDone onDone) {
    return new OnDone([this, onDone = std::move(onDone)](bool isDone) {
        network.DeliverLater([onDone, isDone] { onDone(isDone); });
    });
}

void Device::Share(const engine::ShareContent& content, OnDone onShared) {
    // Without a file an empty one stands in, so the page sees an empty name and a size of 0.
    const engine::PickedFile file = content.file.value_or(engine::PickedFile{});
    PageShare(content.subject.c_str(), content.text.c_str(), content.address.c_str(), file.name.c_str(),
              file.content.data(), file.content.size(), InTheNextFrame(std::move(onShared)));
}

void Device::CopyText(const std::string& text) {
    // Done calls whatever it finds, and an empty std::function would throw, so this one does
    // nothing instead.
    Copy(text, [](bool) {});
}

void Device::Copy(const std::string& text, OnDone onDone) {
    PageCopyText(text.c_str(), InTheNextFrame(std::move(onDone)));
}

void Device::OpenAddress(const std::string& httpAddress) {
    PageOpenAddress(httpAddress.c_str());
}

void Device::Vibrate(int milliseconds) {
    PageVibrate(milliseconds);
}

Bytes Device::Gzip(const Bytes& plain) {
    // Taken without a check, so the page must always return bytes here. Gunzip, in contrast,
    // passes a null address on as nothing.
    return *OptionalBytes(PageGzip(plain.data(), plain.size()));
}

std::optional<Bytes> Device::Gunzip(const Bytes& packed, size_t limit) {
    return OptionalBytes(PageGunzip(packed.data(), packed.size(), limit));
}

void Device::MakePdf(const std::string& definition, OnMade onMade) {
    PageMakePdf(definition.c_str(), new OnMade([this, onMade](Bytes pdf) {
                    network.DeliverLater([onMade, pdf = std::move(pdf)] { onMade(pdf); });
                }));
}

}  // namespace web

extern "C" {

// Takes over both name and content, neither of which may be null. The question is not deleted, as
// more files may follow.
EMSCRIPTEN_KEEPALIVE void FilePicked(FileQuestion* question, Bytes* name, Bytes* content) {
    question->files.push_back({*web::OptionalText(name), *web::OptionalBytes(content)});
}

EMSCRIPTEN_KEEPALIVE void AllFilesPicked(FileQuestion* question) {
    // From here on the question is owned, and it goes when this function ends, even if the
    // callback throws.
    const std::unique_ptr<FileQuestion> answered(question);
    answered->onPicked(std::move(answered->files));
}

// Ends the questions of both Share and Copy, which have the same kind of function.
EMSCRIPTEN_KEEPALIVE void Done(OnDone* question, bool isDone) {
    const std::unique_ptr<OnDone> answer(question);
    (*answer)(isDone);
}

EMSCRIPTEN_KEEPALIVE void PdfMade(OnMade* question, Bytes* pdf) {
    const std::unique_ptr<OnMade> answer(question);
    (*answer)(*web::OptionalBytes(pdf));
}

}  // extern "C"
