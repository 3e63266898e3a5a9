/*
 * Feeds handmade tar bytes to ReadTarData and packed ones to ReadTarGz, and compares what the
 * callbacks saw with what went in. Read turns a whole run into a list of lines, so that the order
 * of entries, the completion and an error are checked together. The tests with packed archives run
 * under a headless application, since packing and unpacking go through the engine's current
 * packer.
 */
#include "app/catalogue/assets/compression_helper.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <sstream>

#include "app/catalogue/test_catalogue.h"
#include "cloud/archive.h"
#include "headless/application.h"

namespace app {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

std::string Entry(const std::string& name, size_t size) {
    return TarEntry(name, std::string(size, 'x'));
}

// Two empty blocks of 512 bytes; reading stops at the first.
const std::string END(1024, '\0');

class CompressionHelperTest : public testing::Test {
protected:
    // What came out, or the error as the last line.
    std::vector<std::string> Read(const std::string& archive) {
        std::vector<std::string> log;
        std::istringstream stream(archive);
        try {
            CompressionHelper::ReadTarData(
                stream, [](const std::string&) {},
                [&](const std::string& name, const engine::Bytes& data) {
                    log.push_back(fmt::format("{} {}", name, data.size()));
                },
                [&] { log.push_back("complete"); });
        } catch (const ArchiveError&) {
            log.push_back("error");
        }
        return log;
    }
};

TEST_F(CompressionHelperTest, ReadsArchives) {
    // The sizes cover a padding of 24 bytes, no padding and no data at all. The ./ entry must
    // leave no line, while another folder does.
    EXPECT_THAT(
        Read(Entry("a.png", 1000) + Entry("b.png", 512) + TarHeader("./", "0") + Entry("frames/", 0) + END),
        ElementsAre("a.png 1000", "b.png 512", "frames/ 0", "complete"));
    EXPECT_THAT(Read(END), ElementsAre("complete"));
    EXPECT_THAT(Read(Entry("a", 1)), ElementsAre("a 1", "complete")) << "without the empty blocks at the end";
}

TEST_F(CompressionHelperTest, RefusesDamagedArchives) {
    const std::string good = Entry("good", 10);
    // The claimed size runs to gigabytes but only eleven bytes follow, so ReadData must give up in
    // its first step.
    EXPECT_THAT(Read(good + TarHeader("a", "77777777777") + "little data"), ElementsAre("good 10", "error"));
    EXPECT_THAT(Read(good + TarHeader("a", "12x") + END), ElementsAre("good 10", "error"));
    EXPECT_THAT(Read(good + TarHeader("a", "") + END), ElementsAre("good 10", "error"));
    // Cut at 200 bytes, the header ends after its size field, so it is SeekForward that throws.
    EXPECT_THAT(Read(good + TarHeader("a", "1").substr(0, 200)), ElementsAre("good 10", "error"));
}

TEST_F(CompressionHelperTest, ReadsWhatTheServicePacks) {
    const headless::Application application;
    const std::string packed = cloud::WriteArchive({{"frames/00.png", "first"}, {"frames/01.png", ""}});
    std::vector<std::string> read;
    CompressionHelper::ReadTarGz({packed.begin(), packed.end()}, [&](const std::string& name,
                                                                     const engine::Bytes& data) {
        read.push_back(name + " " + std::string(data.begin(), data.end()));
    }).Then([&] { read.push_back("complete"); });
    // The promise has to be settled by now, without a frame having run in between.
    EXPECT_THAT(read, ElementsAre("frames/00.png first", "frames/01.png ", "complete"));
}

TEST_F(CompressionHelperTest, PacksAndUnpacks) {
    const headless::Application application;
    // More than one step of ReadData, so its loop goes round twice; the repeated letter packs far
    // below the limit checked next.
    const std::string archive = Entry("frames/10.png", 70000) + END;
    engine::Bytes packed;
    CompressionHelper::CompressGz({archive.begin(), archive.end()},
                                  [&](engine::Bytes bytes) { packed = bytes; });
    EXPECT_LT(packed.size(), 2000u);

    std::vector<std::string> names;
    const auto read = [&] {
        return CompressionHelper::ReadTarGz(
                   packed, [&](const std::string& name, const engine::Bytes&) { names.push_back(name); })
            .State();
    };
    EXPECT_EQ(read(), engine::PromiseState::Resolved);
    EXPECT_THAT(names, ElementsAre("frames/10.png"));
    // Flips four bits in the middle. The damage must show while unpacking, before ReadTarData
    // starts, so not even one name may come out.
    packed[packed.size() / 2] ^= 0x55;
    names.clear();
    EXPECT_EQ(read(), engine::PromiseState::Rejected);
    EXPECT_THAT(names, IsEmpty());
}

}  // namespace
}  // namespace app
