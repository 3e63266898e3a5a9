/*
 * Runs the cache against a test folder on the disk, so that both its answers and the files it
 * leaves behind can be checked. A headless application supplies the storage, and each test gets a
 * new folder, application and cache from the fixture. Some tests go past the cache, to the storage
 * or the file system, to see or change what it has written.
 */
#include "app/catalogue/assets/data_cache.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "app/ui/events/network_events.h"
#include "headless/application.h"

namespace app {
namespace {

using engine::Bytes;

class DataCacheTest : public testing::Test {
protected:
    // The order of these members matters: the application takes the folder's path, and the cache's
    // constructor already uses the current host's storage.
    headless::TestFolder folder;
    headless::Application application{{}, folder.path};
    DataCache cache;
    const Bytes first{1, 2, 3}, second{4, 5};
};

TEST_F(DataCacheTest, KeepsFilesByNameForOneRun) {
    cache.AddDataToCache("frames/a/b", first);
    // Must not replace the first bytes, whereas a model added twice keeps the second.
    cache.AddDataToCache("frames/a/b", second);
    EXPECT_EQ(cache.GetDataFromCache("frames/a/b"), first);
    EXPECT_TRUE(std::filesystem::exists(folder.path / "temporary/cache/frames_a_b"));

    cache.AddModelToCache("m", first);
    cache.AddModelToCache("m", second);
    EXPECT_EQ(cache.GetMeshBytesFromCache("m"), second);

    cache.StoreTextureBytesInCache("m1/Large", "m1_textures/wood", first);
    EXPECT_TRUE(cache.IsFolderInCache("m1/Large"));
    EXPECT_FALSE(cache.IsFolderInCache("m1/Small"));
    EXPECT_EQ(cache.GetTextureBytesFromCache("m1/Large", "m1_textures/wood"), first);

    // Stands for the next run: its sets start empty, and its constructor deletes the cache folder
    // that both share.
    const DataCache nextRun;
    EXPECT_FALSE(nextRun.IsInCache("frames/a/b"));
    EXPECT_FALSE(nextRun.IsFolderInCache("m1/Large"));
    EXPECT_FALSE(std::filesystem::exists(folder.path / "temporary/cache/frames_a_b"));
}

TEST_F(DataCacheTest, NamesNeverLeadOut) {
    // Each pair has one bad part, the folder or the name: a step of dots, a leading or doubled
    // slash, a backslash or a null character.
    const std::pair<std::string, std::string> places[] = {
        {"..", "x"},        {"../x", "x"}, {"a/../../x", "x"},
        {"/etc", "x"},      {"a//b", "x"}, {"a", ".."},
        {"a\\..\\..", "x"}, {"a/.", "x"},  {"a", std::string(1, '\0')}};
    for (const auto& [folderId, name] : places) {
        SCOPED_TRACE(folderId + " " + name);
        cache.StoreTextureBytesInCache(folderId, name, first);
        EXPECT_FALSE(cache.GetTextureBytesFromCache(folderId, name));
    }
    for (const std::string name : {"..", ".", ""}) {
        cache.AddDataToCache(name, first);
        EXPECT_FALSE(cache.IsInCache(name));
    }
    // Not even the folder was made, as each write was refused before it reached the storage.
    EXPECT_FALSE(std::filesystem::exists(folder.path / "temporary/cache"));
}

TEST_F(DataCacheTest, PicturesComeBackAsTheyWere) {
    const auto red = engine::Texture::FromPixels(2, 1, {255, 0, 0, 255, 0, 255, 0, 255});
    cache.AddThumbnailToCache("obj_1", engine::Shared<engine::Sprite>::Make(red));
    const auto thumbnail = cache.GetThumbnail("obj_1");
    ASSERT_TRUE(thumbnail);
    EXPECT_EQ(thumbnail->texture->Pixels(), red->Pixels());
    EXPECT_EQ(thumbnail->pixelsPerUnit, 20);
    // The file is found, but its three bytes are no picture.
    cache.AddDataToCache("broken", first);
    EXPECT_FALSE(cache.GetThumbnail("broken"));
}

TEST_F(DataCacheTest, WhatTheDeviceHasLetGoIsKeptAnewOnceItIsFetched) {
    cache.AddDataToCache("a", first);
    // Deletes the file behind the cache's back, so the set still names it. The failed read takes
    // the name out; without that, the second add would be ignored.
    application.storage.Delete(engine::Folder::Temporary, "cache/a");
    EXPECT_FALSE(cache.GetDataFromCache("a"));
    cache.AddDataToCache("a", second);
    EXPECT_EQ(cache.GetDataFromCache("a"), second);
}

TEST_F(DataCacheTest, TheOverlayCountsLargeFilesFoundOrNot) {
    struct Overlay : engine::Object {
        int added = 0, ended = 0;
        void Add() { ++added; }
        void End() { ++ended; }
    } overlay;
    NetworkEvents::OnLoadAddTask.Add(&overlay, &Overlay::Add);
    NetworkEvents::OnLoadUpdateTasks.Add(&overlay, &Overlay::End);
    cache.GetTextureBytesFromCache("m1/Small", "missing");
    cache.GetMeshBytesFromCache("missing");
    // An empty name returns before the overlay is told, and GetDataFromCache never tells it, so
    // two of these four calls count.
    cache.GetMeshBytesFromCache("");
    cache.GetDataFromCache("missing");
    EXPECT_EQ(overlay.added, 2);
    EXPECT_EQ(overlay.ended, 2);
}

}  // namespace
}  // namespace app
