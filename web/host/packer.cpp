#include "web/host/packer.h"

#include <emscripten.h>

#include "web/host/border.h"
#include "web/host/network.h"

using engine::Bytes;

using OnPacked = std::function<void(Bytes)>;  // lives until the page answers

EM_JS(void, PagePack, (const uint8_t* plain, size_t size, void* question),
      { Module.page.pack(plain, size, question); })

namespace web {

void Packer::Gzip(const Bytes& plain, OnPacked onPacked) {
    PagePack(plain.data(), plain.size(), new OnPacked([this, onPacked](Bytes packed) {
                 network.DeliverLater([onPacked, packed = std::move(packed)] { onPacked(packed); });
             }));
}

}  // namespace web

extern "C" {

EMSCRIPTEN_KEEPALIVE void Packed(OnPacked* question, Bytes* packed) {
    const std::unique_ptr<OnPacked> answer(question);
    (*answer)(*web::OptionalBytes(packed));
}

}  // extern "C"
