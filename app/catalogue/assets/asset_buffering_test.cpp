/*
 * Checks the pools of materials, textures, sprites and models: what a key keeps, what counts as in
 * use and how a release goes about its work. The tests fill a pool, take its slots out of use
 * where needed, start a release and let frames pass while they watch what is left. Assets that a
 * test still holds must outlive their slot.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "app/catalogue/assets/material_buffering.h"
#include "app/catalogue/assets/mesh_buffering.h"
#include "app/catalogue/assets/sprite_buffering.h"
#include "app/catalogue/assets/texture_buffering.h"
#include "headless/application.h"

namespace app {
namespace {

using engine::Material;
using engine::Shared;

class AssetBufferingTest : public testing::Test {
protected:
    headless::Application application;
    MaterialBuffering& materials = MaterialBuffering::Instance();

    void Fill(int count) {
        for (int i = 0; i < count; ++i) {
            materials.AddMaterial(std::to_string(i), Shared<Material>::Make(), EntitySize::Small);
        }
        // A new slot counts as in use, and a release would pass over it without this reset.
        materials.ResetUseState();
    }
    int CountPooled(int upTo) {
        int count = 0;
        for (int i = 0; i < upTo; ++i)
            count += materials.ExistMaterialInBuffer(std::to_string(i), EntitySize::Small);
        return count;
    }
};

TEST_F(AssetBufferingTest, TheFirstAssetOfAKeyStays) {
    const auto first = Shared<Material>::Make(), second = Shared<Material>::Make();
    first->name = "first";
    materials.AddMaterial("oak", first, EntitySize::Small);
    materials.AddMaterial("oak", second, EntitySize::Small);
    EXPECT_EQ(materials.GetMaterialFromBuffer("oak", EntitySize::Small)->GetMaterial()->name, "first");
    EXPECT_FALSE(materials.GetMaterialFromBuffer("oak", EntitySize::Large));

    TextureBuffering& textures = TextureBuffering::Instance();
    const auto tile = engine::Texture::FromColor(engine::Color::White());
    textures.AddTexture("tile", tile, EntitySize::Small);
    // From here on the pool must treat the key as free, so that the second AddTexture can fill it
    // again.
    tile.Destroy();
    EXPECT_FALSE(textures.ExistTextureInBuffer("tile", EntitySize::Small)) << "a destroyed one is no use";
    textures.AddTexture("tile", engine::Texture::FromColor(engine::Color::White()), EntitySize::Small);
    EXPECT_TRUE(textures.ExistTextureInBuffer("tile", EntitySize::Small));
}

TEST_F(AssetBufferingTest, PaintStaysWithWhoeverHasPainted) {
    const auto first = Shared<Material>::Make();
    materials.AddMaterial("paint", first, EntitySize::Small);
    first->SetColor(engine::Color::Black());
    materials.ResetUseState();
    const auto next = materials.GetMaterialFromBuffer("paint", EntitySize::Small)->GetMaterial();
    EXPECT_EQ(next->GetColor(), engine::Color::White());
    EXPECT_EQ(first->GetColor(), engine::Color::Black());
}

TEST_F(AssetBufferingTest, AStagedReleaseFreesOneEveryOtherFrameAndAHundredAtMost) {
    Fill(250);
    // One call stops after 100 slots, so 250 shrink to 150, then to 50; the third call runs out of
    // unused slots at 0.
    for (const int left : {150, 50, 0}) {
        const engine::Promise<> released = materials.ClearUnusedBufferSlots(false);
        // Counted after the start, so that a slot freed within the call isn't put down to the
        // first frame.
        int before = CountPooled(250);
        while (released.IsPending()) {
            application.Frames();
            const int now = CountPooled(250);
            // The release waits for an odd frame count before it frees a slot: an odd frame may
            // lose one, an even frame none.
            ASSERT_LE(before - now, engine::Frame::Count() % 2 == 1 ? 1 : 0)
                << "frame " << engine::Frame::Count();
            before = now;
        }
        EXPECT_EQ(CountPooled(250), left);
    }
}

TEST_F(AssetBufferingTest, WhatIsTakenIntoUseDuringAReleaseStays) {
    Fill(20);
    // Two releases work on the same slots. The one that comes later to a slot finds it gone from
    // the map and moves on without counting it.
    const auto first = materials.ClearUnusedBufferSlots(false),
               second = materials.ClearUnusedBufferSlots(false);
    application.Frames(4);
    // Keys sort as text, so 9 comes after 19 and is last in line. Four frames aren't enough to
    // reach it.
    const auto slot = materials.GetMaterialFromBuffer("9", EntitySize::Small);
    ASSERT_TRUE(slot);
    const Shared<Material> taken = slot->GetMaterial();
    // Twenty slots at one every other frame take about 40 frames, so both releases have ended by
    // then.
    application.Frames(100);
    EXPECT_FALSE(first.IsPending() || second.IsPending());
    EXPECT_TRUE(taken);
    EXPECT_EQ(CountPooled(20), 1);
}

TEST_F(AssetBufferingTest, OnlySpritesLeaveThePoolWhileInUse) {
    auto& textures = TextureBuffering::Instance();
    auto& sprites = SpriteBuffering::Instance();
    const auto texture = engine::Texture::FromColor(engine::Color::White());
    const auto sprite = Shared<engine::Sprite>::Make(texture);
    textures.AddTexture("tile", texture, EntitySize::Small);
    sprites.AddSprite("tile", sprite, EntitySize::Small);
    // Nothing has reset the use here, so both slots still count as in use. A full release doesn't
    // wait for frames and has resolved when the call returns.
    EXPECT_FALSE(textures.ClearUnusedBufferSlots(true).IsPending());
    EXPECT_FALSE(sprites.ClearUnusedBufferSlots(true).IsPending());
    EXPECT_TRUE(textures.ExistTextureInBuffer("tile", EntitySize::Small));
    EXPECT_FALSE(sprites.GetSpriteFromBuffer("tile", EntitySize::Small));
    EXPECT_TRUE(sprite) << "still on its tile";
}

TEST_F(AssetBufferingTest, AModelIsReadOnceAndStaysWhileItIsShown) {
    // The two runs of legs make one part: 1 2 3 and -4 -2 -1, which counts back from the last
    // vertex to 1 3 4, give 6 indices. The square seat is split into two triangles, also 6. The
    // face with vertex 99, which doesn't exist, adds nothing.
    const std::string file =
        "v 0 0 0\nv 1 0 0\nv 1 1 0\nv 0 1 0\n"
        "usemtl legs\nf 1 2 3\nusemtl seat\nf 1 2 3 4\nusemtl legs\nf -4 -2 -1\nf 1 2 99\n";
    MeshBuffering& models = MeshBuffering::Instance();
    EXPECT_TRUE(models.AddMesh("chair", {file.begin(), file.end()}));
    // Neither a web page nor a coordinate too large for a number may leave a model in the pool.
    for (const std::string text : {"<html>Bad gateway</html>", "v 0 0 0\nv 1 0 0\nv 1 1e999 0\nf 1 2 3\n"}) {
        EXPECT_FALSE(models.AddMesh("nonsense", {text.begin(), text.end()})) << text;
        EXPECT_FALSE(models.GetMeshObjectFromBuffer("nonsense")) << text;
    }
    const Shared<engine::Mesh> mesh = models.GetMeshObjectFromBuffer("chair")->GetMesh();
    ASSERT_TRUE(mesh);
    ASSERT_EQ(mesh->PartCount(), 2);
    EXPECT_EQ(mesh->Triangles(0).size(), 6u) << "legs";
    EXPECT_EQ(mesh->Triangles(1).size(), 6u) << "seat";
    // A mesh is shared between those who ask, so this is the same object and not a copy.
    EXPECT_EQ(models.GetMeshObjectFromBuffer("chair")->GetMesh(), mesh);

    models.ResetUseState();
    models.ClearUnusedBufferSlots(true);
    EXPECT_FALSE(models.GetMeshObjectFromBuffer("chair"));
    EXPECT_TRUE(mesh);
}

}  // namespace
}  // namespace app
