/*
 * Turns random bytes, tokens and passwords into text that can be stored or sent, by means of
 * OpenSSL. A password's hash carries its passes and its salt as "scrypt passes salt key", so
 * IsPassword reads both back and repeats the computation that HashPassword made. The salt that
 * goes into scrypt is its hexadecimal text, not the bytes behind it. When random numbers or scrypt
 * fail, the functions throw, so no half-made secret is handed out.
 */
#include "cloud/secrets.h"

#include <fmt/format.h>
#include <openssl/crypto.h>
#include <openssl/evp.h>
#include <openssl/rand.h>
#include <openssl/sha.h>

#include <cstdio>
#include <stdexcept>

namespace cloud {

namespace {

constexpr int SALT_SIZE = 16, HASH_SIZE = 32;

std::string RandomBytes(size_t count) {
    std::string bytes(count, '\0');
    if (RAND_bytes(reinterpret_cast<unsigned char*>(bytes.data()), static_cast<int>(count)) != 1) {
        throw std::runtime_error("The system gives no random numbers");
    }
    return bytes;
}

std::string Hexadecimal(const std::string& bytes) {
    std::string text;
    for (const unsigned char byte : bytes) text += fmt::format("{:02x}", byte);
    return text;
}

constexpr uint64_t MEMORY = 16384, BLOCK = 8;  // scrypt's N and r: 16 MB

std::string Scrypt(const std::string& password, const std::string& salt, int passes) {
    std::string key(HASH_SIZE, '\0');
    const int done =
        EVP_PBE_scrypt(password.data(), password.size(), reinterpret_cast<const unsigned char*>(salt.data()),
                       salt.size(), MEMORY, BLOCK, static_cast<uint64_t>(passes), 0,
                       reinterpret_cast<unsigned char*>(key.data()), key.size());
    if (done != 1) throw std::runtime_error("Hashing a password failed");
    return Hexadecimal(key);
}

}  // namespace

std::string RandomId() {
    // 32: each takes five bits of a byte.
    static constexpr char LETTERS[] = "abcdefghijklmnopqrstuvwxyz012345";
    // 24 letters of five random bits each make 120 bits. 256 is a multiple of 32, so the remainder
    // favours no letter.
    std::string id = RandomBytes(24);
    for (char& letter : id) letter = LETTERS[static_cast<unsigned char>(letter) % 32];
    return id;
}

std::string Fingerprint(const std::string& token) {
    std::string hash(SHA256_DIGEST_LENGTH, '\0');
    SHA256(reinterpret_cast<const unsigned char*>(token.data()), token.size(),
           reinterpret_cast<unsigned char*>(hash.data()));
    return Hexadecimal(hash);
}

std::string Base64(const std::string& bytes) {
    // EVP_EncodeBlock ends its text with a zero, hence the + 1: 4 bytes need (4 + 2) / 3 * 4 + 1 =
    // 9 places, and 8 are left after the resize.
    std::string text((bytes.size() + 2) / 3 * 4 + 1, '\0');
    const int length =
        EVP_EncodeBlock(reinterpret_cast<unsigned char*>(text.data()),
                        reinterpret_cast<const unsigned char*>(bytes.data()), static_cast<int>(bytes.size()));
    text.resize(length);
    return text;
}

std::string HashPassword(const std::string& password, int passes) {
    const std::string salt = Hexadecimal(RandomBytes(SALT_SIZE));
    return fmt::format("scrypt {} {} {}", passes, salt, Scrypt(password, salt, passes));
}

std::string HashOfNobody(int passes) {
    return fmt::format("scrypt {} {} {}", passes, Hexadecimal(RandomBytes(SALT_SIZE)),
                       Hexadecimal(RandomBytes(HASH_SIZE)));
}

bool IsPassword(const std::string& password, const std::string& hash) {
    int passes = 0;
    // One place more than the widths in the format below, for the closing zero: 16 bytes of salt
    // are 32 digits, 32 of the key 64.
    char salt[33] = "", key[65] = "";
    if (std::sscanf(hash.c_str(), "scrypt %d %32s %64s", &passes, salt, key) != 3) return false;
    const std::string given = Scrypt(password, salt, passes);
    // CRYPTO_memcmp takes equally long wherever the first difference is, but reads both sides to
    // the given size, so the sizes are compared first.
    return given.size() == std::string(key).size() && CRYPTO_memcmp(given.data(), key, given.size()) == 0;
}

}  // namespace cloud
