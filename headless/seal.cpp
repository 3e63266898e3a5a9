/*
 * Encrypts bytes with a 32-byte key and gives them back only if nothing in them has changed.
 * Sealed bytes carry their nonce and tag in front, so Unseal needs nothing else but the key. A
 * failure to seal throws, while a failure to unseal gives an empty optional.
 */
#include "headless/seal.h"

#include <openssl/evp.h>
#include <openssl/rand.h>

#include <memory>
#include <stdexcept>

namespace headless {

using engine::Bytes;
using Cipher = std::unique_ptr<EVP_CIPHER_CTX, decltype(&EVP_CIPHER_CTX_free)>;

// In bytes: 5 bytes of content are sealed into 12 + 16 + 5 = 33.
static constexpr int KEY = 32, NONCE = 12, TAG = 16;

static Bytes RandomBytes(int size) {
    Bytes bytes(size);
    if (RAND_bytes(bytes.data(), size) != 1) throw std::runtime_error("The system has no random numbers");
    return bytes;
}

Bytes NewKey() {
    return RandomBytes(KEY);
}

// Nonce, tag, content.
Bytes Seal(const Bytes& plain, const Bytes& key) {
    // Fresh for each call, because GCM loses its protection when a nonce is used twice with the
    // same key.
    Bytes sealed = RandomBytes(NONCE);
    sealed.resize(NONCE + TAG + plain.size());
    const Cipher cipher(EVP_CIPHER_CTX_new(), EVP_CIPHER_CTX_free);
    int written = 0;
    // The tag exists only after the final step, so it is fetched last, into the gap left behind
    // the nonce.
    const bool done =
        EVP_EncryptInit_ex(cipher.get(), EVP_aes_256_gcm(), nullptr, key.data(), sealed.data()) == 1 &&
        EVP_EncryptUpdate(cipher.get(), sealed.data() + NONCE + TAG, &written, plain.data(),
                          static_cast<int>(plain.size())) == 1 &&
        EVP_EncryptFinal_ex(cipher.get(), sealed.data() + NONCE + TAG + written, &written) == 1 &&
        EVP_CIPHER_CTX_ctrl(cipher.get(), EVP_CTRL_GCM_GET_TAG, TAG, sealed.data() + NONCE) == 1;
    if (!done) throw std::runtime_error("Encrypting has failed");
    return sealed;
}

std::optional<Bytes> Unseal(const Bytes& sealed, const Bytes& key) {
    if (sealed.size() < NONCE + TAG || key.size() != KEY) return {};
    Bytes plain(sealed.size() - NONCE - TAG);
    Bytes tag(sealed.begin() + NONCE, sealed.begin() + NONCE + TAG);
    const Cipher cipher(EVP_CIPHER_CTX_new(), EVP_CIPHER_CTX_free);
    int written = 0;
    // The tag must be set before the final step, which compares it. Until that has succeeded, the
    // bytes in plain are unverified and mustn't be handed out.
    const bool done =
        EVP_DecryptInit_ex(cipher.get(), EVP_aes_256_gcm(), nullptr, key.data(), sealed.data()) == 1 &&
        EVP_DecryptUpdate(cipher.get(), plain.data(), &written, sealed.data() + NONCE + TAG,
                          static_cast<int>(plain.size())) == 1 &&
        EVP_CIPHER_CTX_ctrl(cipher.get(), EVP_CTRL_GCM_SET_TAG, TAG, tag.data()) == 1 &&
        EVP_DecryptFinal_ex(cipher.get(), plain.data() + written, &written) == 1;
    if (!done) return {};
    return plain;
}

}  // namespace headless
