/*
 * Walks an unpacked tar archive from front to back, one header and its data at a time, and reports
 * entries through callbacks. ReadTarGz first has the packer undo the gzip layer, then runs
 * ReadTarData over the result as a stream. The stream's position is all that ties the steps
 * together, so the reading helpers must consume exactly the length they are given, and a short
 * read ends the walk with an ArchiveError.
 */
#include "app/catalogue/assets/compression_helper.h"

#include <algorithm>
#include <charconv>

#include "app/catalogue/assets/bytes_stream.h"
#include "engine/packer.h"

namespace app {
namespace {

// These four pieces make up one header, 100 + 24 + 12 + 376 = 512 bytes, so the data begins on a
// block boundary.
constexpr size_t NAME_SIZE = 100;
constexpr size_t SIZE_SIZE = 12;
constexpr size_t BEFORE_SIZE = 24;  // mode, owner and group
constexpr size_t AFTER_SIZE = 376;  // the rest of the header
constexpr size_t BLOCK = 512;

// A turntable holds some dozen pictures; what unpacks to more than this was made to do harm.
constexpr size_t LARGEST_ARCHIVE = size_t{256} << 20;

std::string Trimmed(const std::string& text, const char* unwanted, size_t length) {
    // The length is passed along because a C string of one null character would count as empty.
    const std::string_view marks(unwanted, length);
    const size_t begin = text.find_first_not_of(marks);
    return begin == std::string::npos ? "" : text.substr(begin, text.find_last_not_of(marks) + 1 - begin);
}

std::string WithoutNulls(const std::string& text) {
    return Trimmed(text, "\0", 1);
}
std::string WithoutBlanks(const std::string& text) {
    return Trimmed(text, " \t\r\n\v\f", 6);
}

std::string ReadField(std::istream& stream, size_t length) {
    std::string field(length, '\0');
    stream.read(field.data(), static_cast<std::streamsize>(length));
    if (static_cast<size_t>(stream.gcount()) != length)
        throw ArchiveError("The archive ends inside a header");
    return field;
}

// Accepts nulls and blanks around the digits but nothing else: 00000001750 gives 1000, while 12x
// stops at the x and an empty field has no digits, so both throw.
uint64_t ReadOctal(const std::string& field) {
    const std::string digits = WithoutBlanks(WithoutNulls(field));
    const char* end = digits.data() + digits.size();
    uint64_t number = 0;
    const auto result = std::from_chars(digits.data(), end, number, 8);
    if (result.ec != std::errc() || result.ptr != end)
        throw ArchiveError("An entry's size is not an octal number");
    return number;
}

// Grows with what really arrives: the length that a header claims may be anything.
engine::Bytes ReadData(std::istream& stream, uint64_t length) {
    constexpr uint64_t STEP = 1 << 16;
    engine::Bytes data;
    while (data.size() < length) {
        const size_t start = data.size();
        // An entry of 70000 bytes takes two rounds, 65536 and then 4464.
        const auto step = static_cast<size_t>(std::min(length - start, STEP));
        data.resize(start + step);
        stream.read(reinterpret_cast<char*>(&data[start]), static_cast<std::streamsize>(step));
        if (static_cast<size_t>(stream.gcount()) != step)
            throw ArchiveError("An entry is longer than its archive");
    }
    return data;
}

}  // namespace

void CompressionHelper::CompressGz(const engine::Bytes& bytes,
                                   const std::function<void(engine::Bytes)>& onComplete) {
    engine::Packer::Current().Gzip(bytes, onComplete);
}

engine::Promise<> CompressionHelper::ReadTarGz(const engine::Bytes& bytes, ProcessElement onProcessElement) {
    using Archive = std::optional<engine::Bytes>;
    const engine::Promise<Archive> unpacked;
    engine::Packer::Current().Gunzip(bytes, LARGEST_ARCHIVE,
                                     [unpacked](Archive archive) { unpacked.Resolve(std::move(archive)); });
    return unpacked.Then([onProcessElement = std::move(onProcessElement)](const Archive& archive) {
        if (!archive) throw ArchiveError("The packed archive is damaged or too large");
        // Borrows the archive's bytes, so the whole walk has to happen within this callback.
        BytesStream stream(*archive);
        ReadTarData(
            stream, [](const std::string&) {}, onProcessElement, [] {});
    });
}

void CompressionHelper::ReadTarData(std::istream& stream,
                                    const std::function<void(const std::string& name)>& onPreProcessElement,
                                    const ProcessElement& onProcessElement,
                                    const std::function<void()>& onComplete) {
    // Some writers leave out the empty blocks that should end an archive.
    while (stream.peek() != std::istream::traits_type::eof()) {
        const std::string name = WithoutNulls(ReadField(stream, NAME_SIZE));
        if (WithoutBlanks(name).empty()) break;
        SeekForward(stream, BEFORE_SIZE);
        const uint64_t length = ReadOctal(ReadField(stream, SIZE_SIZE));
        SeekForward(stream, AFTER_SIZE);
        onPreProcessElement(name);
        // Goes straight on to the next header, which fits an entry of length 0; only the first
        // callback has seen the name.
        if (name == "./") continue;
        onProcessElement(name, ReadData(stream, length));
        // Data is filled up to whole blocks: 1000 bytes leave 488 in the last one, so 24 are
        // skipped. The outer remainder turns 512 into 0 when the data ends on a boundary.
        SeekForward(stream, (BLOCK - length % BLOCK) % BLOCK);
    }
    onComplete();
}

void CompressionHelper::SeekForward(std::istream& stream, uint64_t count) {
    if (count == 0) return;
    // Reads on instead of seeking, since BytesStream provides no seeking, and gcount then tells
    // how many bytes were really there.
    stream.ignore(static_cast<std::streamsize>(count));
    if (static_cast<uint64_t>(stream.gcount()) != count) throw ArchiveError("The archive ends too early");
}

}  // namespace app
