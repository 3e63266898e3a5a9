/*
 * Packs and unpacks through the page without waiting. The page gets the address of a function on
 * the heap and returns it to PackerDone, which calls and deletes it. That queues the result with
 * the network, so the caller hears of it at a delivery.
 */
#include "web/host/packer.h"

#include <emscripten.h>

#include "web/host/border.h"
#include "web/host/network.h"

using engine::Bytes;

using OnDone = std::function<void(std::optional<Bytes>)>;  // lives until the page answers

EM_JS(void, PagePack, (const uint8_t* plain, size_t size, void* question),
      { Module.page.pack(plain, size, question); })
EM_JS(void, PageUnpack, (const uint8_t* packed, size_t size, size_t limit, void* question),
      { Module.page.unpack(packed, size, limit, question); })

namespace web {

// Keeps a reference to the network, which must therefore outlive every open question.
static OnDone* InTheNextFrame(Network& network, OnDone onDone) {
    return new OnDone([&network, onDone = std::move(onDone)](std::optional<Bytes> content) {
        network.DeliverLater([onDone, content = std::move(content)] { onDone(content); });
    });
}

void Packer::Gzip(const Bytes& plain, std::function<void(Bytes)> onPacked) {
    // Packing has no way to report failure: the page must answer with bytes here, while for Gunzip
    // a null address arrives as nothing.
    const auto onDone = [onPacked](const std::optional<Bytes>& packed) { onPacked(*packed); };
    PagePack(plain.data(), plain.size(), InTheNextFrame(network, onDone));
}

void Packer::Gunzip(const Bytes& packed, size_t limit, OnDone onUnpacked) {
    PageUnpack(packed.data(), packed.size(), limit, InTheNextFrame(network, std::move(onUnpacked)));
}

}  // namespace web

extern "C" {

EMSCRIPTEN_KEEPALIVE void PackerDone(OnDone* question, Bytes* content) {
    const std::unique_ptr<OnDone> answer(question);
    (*answer)(web::OptionalBytes(content));
}

}  // extern "C"
