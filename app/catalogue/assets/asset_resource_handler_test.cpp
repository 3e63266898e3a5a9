/*
 * Runs the asset handler, and the loading of a whole project on top of it, against a test server.
 * A test puts files and records on the server or in the store, asks for something, and checks what
 * arrives and which requests that took. Names in server.held get no answer until Release, which
 * lets a test choose the order of arrival. server.asked gathers the requests and is cleared before
 * a step that should do with what is already there. Retries and loading move on as the application
 * runs frames or seconds.
 */
#include "app/catalogue/assets/asset_resource_handler.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "app/catalogue/assets/compression_helper.h"
#include "app/catalogue/assets/material_buffering.h"
#include "app/catalogue/assets/material_builder.h"
#include "app/catalogue/assets/missing_assets.h"
#include "app/catalogue/test_catalogue.h"
#include "app/core/settings/graphics_quality.h"
#include "app/home/records/asset_load_management.h"
#include "app/home/records/location_data.h"
#include "engine/io/record_json.h"
#include "engine/packer.h"
#include "engine/physics/physics.h"
#include "headless/application.h"

namespace app {
namespace {

using engine::Material;
using engine::Shared;
using testing::ElementsAre;
using testing::UnorderedElementsAre;

// One triangle is enough for AddMesh to accept the text as a model.
constexpr const char* TRIANGLE = "v 0 0 0\nv 1 0 0\nv 1 1 0\nf 1 2 3\n";

class AssetsTest : public testing::Test {
protected:
    // The file names expected below depend on this setting: with it a small material asks for the
    // -low file and a large one for -high.
    AssetsTest() { GraphicsQuality::Instance().TextureQualityType = TextureQualityType::High; }

    // Builds the names that AddTextures puts on the server: oak becomes oak-low, oak-medium and
    // oak-high.
    static TexturePlatform Files(const std::string& name) {
        TexturePlatform files;
        files.android.etc2 = {.low = name + "-low", .medium = name + "-medium", .high = name + "-high"};
        return files;
    }
    // The second argument is raw JSON. Even the default {} gives the record a low part, which
    // GetMaterial needs to build anything and which tests fill in afterwards.
    std::shared_ptr<MaterialJson> AddMaterial(const std::string& id, const std::string& low = "{}") {
        auto record = std::make_shared<MaterialJson>();
        engine::FillFromJson(*record, R"({"_id": ")" + id + R"(", "low": )" + low + "}");
        store.AddObjectMaterialJson(record);
        return record;
    }
    std::shared_ptr<MaterialJson> AddPictured(const std::string& id) {
        // The textures must be on the server before somebody asks; the record goes to the store,
        // so it needs no request of its own.
        AddTextures({id});
        auto record = AddMaterial(id);
        record->low->albedo = Files(id);
        return record;
    }
    // All of these objects share one model. The length decides the size of their materials: in the
    // prefetch test 400 leads to the -low texture and 1600 to the -high one.
    std::shared_ptr<ObjectJson> AddObject(const std::string& id,
                                          const std::vector<engine::OptionalText>& materials,
                                          float length = 400) {
        auto record = std::make_shared<ObjectJson>();
        record->_id = id;
        record->low.model3D_id = "model";
        record->low.materials_ids = materials;
        record->info.dimensions = {.height = 100, .length = length, .width = 100};
        store.allObjectsData->objects.push_back(record);
        return record;
    }
    void AddTextures(const std::vector<std::string>& names) {
        for (const std::string& name : names) {
            for (const std::string size : {"-low", "-medium", "-high"})
                server.files[name + size] = TestTexture(ETC2_RGB, 4, 1, 0, 8);
        }
    }
    // Null when it hasn't arrived.
    Shared<Material> Get(const std::shared_ptr<MaterialJson>& record, EntitySize size = EntitySize::Small) {
        Shared<Material> arrived;
        AssetResourceHandler::GetMaterial([&](const Shared<Material>& material) { arrived = material; },
                                          record, size);
        return arrived;
    }

    headless::Application application;
    TestServer server;
    DataProvider& store = DataProvider::Instance();
};

TEST_F(AssetsTest, AMaterialLooksAsItsRecordSays) {
    // Numbers come as text. A single tiling value serves both axes, so 3 gives (3, 3), while the
    // offset has one number for each.
    const auto glass = Get(AddMaterial("glass", R"({"renderingMode": "transparent", "albedoColor": "#FF0000",
        "metallic_value": "0.25", "roughness_value": "0.5", "tiling_value": "3", "offset_value": ["0.1", "0.2"]})"));
    ASSERT_TRUE(glass);
    EXPECT_EQ(glass->name, "glass");
    EXPECT_EQ(glass->GetBlendMode(), engine::BlendMode::Transparent);
    EXPECT_EQ(glass->GetColor(), (engine::Color{1, 0, 0, 1}));
    EXPECT_EQ(glass->GetNumber("_Metallic"), 0.25f);
    EXPECT_EQ(glass->GetNumber("_Glossiness"), 0.5f);
    EXPECT_EQ(glass->GetNumber("_BumpScale"), 0.5f) << "without a value of its own";
    EXPECT_EQ(glass->Tiling(), (engine::Vector2{3, 3}));
    EXPECT_EQ(glass->Offset(), (engine::Vector2{0.1f, 0.2f}));

    // None of these values can be used, and each falls back by itself: the unknown mode to opaque,
    // the colour to white, the relief strength to 0.5 and the offset with just one number to zero.
    // The material still arrives.
    const auto odd = Get(AddMaterial("odd", R"({"renderingMode": "Cutout", "albedoColor": "reddish",
        "normal_value": "two", "offset_value": ["1"]})"));
    ASSERT_TRUE(odd);
    EXPECT_EQ(odd->GetBlendMode(), engine::BlendMode::Opaque);
    EXPECT_EQ(odd->GetColor(), engine::Color::White());
    EXPECT_EQ(odd->GetNumber("_BumpScale"), 0.5f);
    EXPECT_EQ(odd->Offset(), engine::Vector2());
}

TEST_F(AssetsTest, AMaterialComesOnceWithAllTexturesThatCanBeHad) {
    AddTextures({"color", "relief", "gloss"});
    // Holds back the three textures that exist. The missing one isn't held, so its failure comes
    // first and mustn't deliver the material early.
    server.held = {"color-low", "relief-low", "gloss-low"};
    const auto oak = AddMaterial("oak");
    oak->low->normal = Files("relief");
    oak->low->albedo = Files("color");
    oak->low->roughness = Files("gloss");
    oak->low->emissor = Files("missing");
    std::vector<Shared<Material>> arrived;
    AssetResourceHandler::GetMaterial([&](const Shared<Material>& one) { arrived.push_back(one); }, oak,
                                      EntitySize::Small);
    // The order differs from that in which the record was filled. The material may arrive only
    // after the last of the three, and only once.
    for (const std::string file : {"relief-low", "color-low", "gloss-low"}) {
        EXPECT_TRUE(arrived.empty()) << "before " << file;
        server.Release(file);
    }
    ASSERT_EQ(arrived.size(), 1u);
    EXPECT_TRUE(arrived[0]->GetTexture());
    // A relief map holds directions, not colours, so it has to be read without colour conversion.
    EXPECT_TRUE(arrived[0]->GetTexture("_BumpMap")->IsLinear());
    EXPECT_FALSE(arrived[0]->GetTexture("_SpecGlossMap")->IsLinear());
    EXPECT_TRUE(arrived[0]->HasKeyword("_NORMALMAP"));
    EXPECT_FALSE(arrived[0]->HasKeyword("_EMISSION")) << "its texture is missing on the server";
}

TEST_F(AssetsTest, PaintStaysWithWhomItBelongsTo) {
    const auto oak = AddPictured("oak");
    const auto painted = Get(oak);
    ASSERT_TRUE(painted);
    painted->SetColor(engine::Color::Black());
    // From here on the pool should answer, so a request of any kind shows up in the check after
    // the loop.
    server.asked.clear();
    // The second round follows a reset of the memory slots, as between projects. Each round paints
    // its material black, so white in the next one proves that the paint didn't reach the pool.
    // The texture is the same object for all of them.
    for (const bool isAnotherProject : {false, true}) {
        if (isAnotherProject) AssetLoadManagement::ResetMemorySlots();
        const auto next = Get(oak);
        EXPECT_EQ(next->name, "oak");
        EXPECT_EQ(next->GetColor(), engine::Color::White());
        EXPECT_EQ(next->GetTexture(), painted->GetTexture());
        next->SetColor(engine::Color::Black());
    }
    EXPECT_THAT(server.asked, ElementsAre());

    const auto empty = AddMaterial("empty");
    // Without its low part GetMaterial returns before it calls back, so Get stays null.
    empty->low.reset();
    EXPECT_FALSE(Get(empty));
}

TEST_F(AssetsTest, WhatIsMissingComesWhenTheServerIsBack) {
    const auto oak = AddPictured("oak");
    // Empties the server and keeps its files for the moment when it comes back.
    const auto files = std::exchange(server.files, {});
    int models = 0;
    // Both callers must be told in the end, although the model is downloaded once.
    for (int i = 0; i < 2; ++i) {
        AssetResourceHandler::GetModelObject("chair", [&](const Shared<engine::Mesh>&) { ++models; });
    }
    const auto bare = Get(oak);
    // A missing texture doesn't hold the material back: it arrives without one and gets it later.
    ASSERT_TRUE(bare);
    EXPECT_FALSE(bare->GetTexture());

    const std::string page = "<html>Sign in to this network</html>";
    // The server now answers, but with a page where a model and a texture should be. This has to
    // count as missing, and the page mustn't get into the disk cache as a model.
    server.files["chair"] = server.files["oak-low"] = {page.begin(), page.end()};
    application.Seconds(20);
    EXPECT_EQ(models, 0);
    EXPECT_FALSE(store.dataCache.HasModel("chair"));

    server.files = files;
    // The range ends before the closing zero of the string, which isn't part of the file.
    server.files["chair"] = {TRIANGLE, TRIANGLE + strlen(TRIANGLE)};
    server.asked.clear();
    // One second more than LONGEST_WAIT, so that another attempt falls within this time.
    application.Seconds(MissingAssets::LONGEST_WAIT + 1);
    EXPECT_EQ(models, 2);
    EXPECT_TRUE(bare->GetTexture()) << "on the wall that already wears it";
    EXPECT_THAT(server.asked, UnorderedElementsAre("chair", "oak/oak-low")) << "each once";
    EXPECT_TRUE(Get(oak)->GetTexture());
}

TEST_F(AssetsTest, PaintWithoutAPictureGetsNoneThatComesLate) {
    const auto oak = AddPictured("oak");
    const auto files = std::exchange(server.files, {});
    // Both come without their texture, and both would get it later; only the second has its
    // picture taken off.
    const auto wood = Get(oak), paint = Get(oak);
    // HasPicture also counts a picture that is still expected, although GetTexture gives null at
    // this point.
    EXPECT_TRUE(HasPicture(*wood)) << "it will come";
    TakePictureOff(*paint);
    server.files = files;
    application.Seconds(MissingAssets::LONGEST_WAIT + 1);
    EXPECT_TRUE(wood->GetTexture());
    EXPECT_FALSE(HasPicture(*paint));
}

TEST_F(AssetsTest, RecordsFindTheirPlaceInWhateverOrderTheyCome) {
    for (const std::string id : {"wood", "steel"}) {
        // These records are on the server and not in the store, so they have to be fetched. The
        // third id is in neither place.
        server.materials[id] = std::make_shared<MaterialJson>();
        server.materials[id]->_id = id;
    }
    server.held = {"wood", "steel"};
    const auto chair = AddObject("chair", {"wood", "steel", "missing"});
    std::vector<size_t> told;
    AssetResourceHandler::UpdateMaterialInfo(chair, [&](size_t index) { told.push_back(index); });
    server.Release("steel");
    server.Release("wood");
    // Told in the order of arrival, steel at 1 before wood at 0, while the list keeps the order of
    // the ids. The missing one is never told and stays null.
    EXPECT_THAT(told, ElementsAre(1, 0));
    EXPECT_THAT(chair->low.materialJson,
                ElementsAre(server.materials["wood"], server.materials["steel"], nullptr));
    EXPECT_TRUE(store.FindObjectMaterialJson("wood")) << "known from now on";
}

TEST_F(AssetsTest, ATurntableShowsItsPicturesInOrder) {
    const engine::Bytes png = engine::Texture::FromColor(engine::Color::Black())->EncodePng();
    const std::string picture(png.begin(), png.end());
    // The later frame stands first in the archive, so only sorting can put 02 before 10. The text
    // file must be skipped. The 1024 zero bytes are the two empty blocks that end a tar archive.
    const std::string tar = TarEntry("frames/10.png", picture) + TarEntry("frames/02.png", picture) +
                            TarEntry("readme.txt", "turn me") + std::string(1024, '\0');
    CompressionHelper::CompressGz({tar.begin(), tar.end()},
                                  [&](engine::Bytes file) { server.files["turn"] = file; });
    server.files["broken"] = {1, 2, 3};
    const auto frames = [&](const std::string& file) {
        ObjectJson chair;
        chair._id = "chair";
        chair.turntable = file;
        // Tells a callback that never ran, which leaves this word, from one that got no frames,
        // which leaves an empty string.
        std::string names = "none";
        AssetResourceHandler::GetTurntable(chair, [&](const std::vector<Shared<engine::Sprite>>& sprites) {
            names.clear();
            for (const auto& one : sprites) names += one->name + " ";
        });
        return names;
    };
    EXPECT_EQ(frames("turn"), "02.png 10.png ");
    EXPECT_EQ(frames("turn"), "02.png 10.png ");
    EXPECT_THAT(server.asked, ElementsAre("chair/turn")) << "then it is on the disk";
    // An archive that can't be unpacked still gets an answer: an empty list, as for the missing
    // one below.
    EXPECT_EQ(frames("broken"), "");
    EXPECT_EQ(frames("missing"), "");
}

TEST_F(AssetsTest, ATurntableThatNobodyWaitsForAnyMoreIsNotUnpacked) {
    // Counts the calls and never answers, since the test only asks whether unpacking begins.
    struct : engine::Packer {
        int unpacked = 0;
        void Gunzip(const engine::Bytes&, size_t,
                    std::function<void(std::optional<engine::Bytes>)>) override {
            ++unpacked;
        }
    } packer;
    engine::Packer::current = &packer;
    ObjectJson chair;
    chair.turntable = "turn";
    server.files["turn"] = {1, 2, 3};
    for (const bool isSelected : {false, true}) {
        // The first round leaves the archive in the cache, even though it isn't unpacked. Without
        // this the second round would find it there and never wait for the server.
        store.dataCache.FlushDataStorage();
        // Held, so that Forget comes after the request and before the answer.
        server.held = {"turn"};
        const engine::Object inspector;
        LatestRequest request;
        AssetResourceHandler::GetTurntable(chair, request.Ask(inspector, [](const auto&) {}));
        if (!isSelected) request.Forget();
        server.Release("turn");
        // The flag compares as a number: 0 after the forgotten request, and 1 in total after the
        // one that is still awaited.
        EXPECT_EQ(packer.unpacked, isSelected);
    }
    // The packer is a local of this test, so the global pointer must let go of it before it ends.
    engine::Packer::current = nullptr;
}

// --- What a project needs ---

class PrefetchTest : public AssetsTest {
protected:
    // AddObject gives its objects this model, so the tests here start with it on the server.
    PrefetchTest() { server.files["model"] = {TRIANGLE, TRIANGLE + strlen(TRIANGLE)}; }

    static std::shared_ptr<Object3dData> Placed(const std::string& id) {
        auto data = Data::New<Object3dData>();
        data->assetId = id;
        return data;
    }
    AssetLoadManagement loading;
};

TEST_F(PrefetchTest, OneModelPlacedInTwoSizesIsFetchedOnce) {
    const auto oak = AddPictured("oak");
    AddObject("stool", {"oak"}, 400);
    AddObject("bench", {"oak"}, 1600);
    // One product stands here twice, two products share a model and a material, and one id has no
    // record. Only the last should be passed over without a request.
    loading.SetAssetMaterialData({Placed("stool"), Placed("bench"), Placed("stool"), Placed("unknown")});
    const auto loaded = loading.LoadMaterialData();
    // One request for the shared model, and one texture for each size in which oak is used: -low
    // for the length of 400, -high for 1600.
    EXPECT_THAT(server.asked, UnorderedElementsAre("model", "oak/oak-low", "oak/oak-high"));
    EXPECT_TRUE(application.Until([&] { return !loaded.IsPending(); }));

    server.asked.clear();
    // Both sizes have to be in the pool already, as the empty list of requests below confirms.
    EXPECT_TRUE(Get(oak, EntitySize::Small) && Get(oak, EntitySize::Large));
    Shared<engine::Mesh> model;
    AssetResourceHandler::GetModelObject("model", [&](const Shared<engine::Mesh>& mesh) { model = mesh; });
    EXPECT_TRUE(model);
    EXPECT_THAT(server.asked, ElementsAre());
}

TEST_F(PrefetchTest, AlwaysEndsAndThenSimulatesPhysics) {
    // Switched off first, so that the check below can only pass if the loading switches it on.
    engine::Physics::SetSimulating(false);
    const auto empty = loading.LoadMaterialData();
    // Even with nothing to load the promise isn't resolved within the call but a little later.
    EXPECT_TRUE(empty.IsPending());
    application.Frames(2);
    EXPECT_FALSE(empty.IsPending());
    EXPECT_TRUE(engine::Physics::IsSimulating());

    server.files.clear();
    // With the files cleared, both requests will fail once they are released: one for the model,
    // one for a material record.
    server.held = {"model", "late"};
    AddObject("chair", {"late"});
    loading.SetAssetMaterialData({Placed("chair")});
    const auto failing = loading.LoadMaterialData();
    server.Release("model");
    application.Frames(3);
    // One failure has come in, but the other answer is still due. Loading ends when both have
    // come, good or bad.
    EXPECT_TRUE(failing.IsPending());
    server.Release("late");
    application.Frames(3);
    EXPECT_FALSE(failing.IsPending());

    const auto cancelled = loading.LoadMaterialData();
    // After this the promise stays pending for good, so whoever waits for it is never called. Five
    // frames are more than the three that were enough above.
    loading.CleanCallbacks();
    application.Frames(5);
    EXPECT_TRUE(cancelled.IsPending());
}

TEST_F(PrefetchTest, KeepsInMemoryWhatTheNextProjectNeeds) {
    const auto oak = AddPictured("oak"), pine = AddPictured("pine");
    AddObject("chair", {"oak"});
    // Puts both materials into the pool. The reset then takes them out of use, and loading the
    // chair takes only oak back, so the full release drops pine alone.
    ASSERT_TRUE(Get(oak) && Get(pine));
    server.asked.clear();
    AssetLoadManagement::ResetMemorySlots();
    loading.SetAssetMaterialData({Placed("chair")});
    loading.LoadMaterialData();
    MaterialBuffering::Instance().ClearUnusedBufferSlots(true);
    EXPECT_TRUE(MaterialBuffering::Instance().ExistMaterialInBuffer("oak", EntitySize::Small));
    EXPECT_FALSE(MaterialBuffering::Instance().ExistMaterialInBuffer("pine", EntitySize::Small));
    // Oak came from the pool; the model wasn't loaded before and is the one thing asked for.
    EXPECT_THAT(server.asked, ElementsAre("model"));
}

TEST_F(PrefetchTest, RoomsBringTheMaterialsOfTheirSurfacesAndWhatHangsOnTheirWalls) {
    // Enters the surface among the construction materials and puts no texture on the server,
    // because this test looks only at what is asked for.
    const auto addSurface = [&](const std::string& id) {
        auto record = std::make_shared<MaterialJson>();
        record->_id = id;
        record->low = MaterialLow();
        record->low->albedo = Files(id);
        store.allConstructiveMaterialsData->materialsInfo.push_back(record);
        return record;
    };
    // No room or wall names the skirting. It can be found only through the record of the floor's
    // material.
    addSurface("parquet")->baseboard_id = "skirting";
    addSurface("skirting");
    addSurface("paint");
    AddObject("door", {});
    const auto room = LocationData::Make();
    room->FloorData->SetNewMaterialId("parquet");
    room->FloorData->_floorMaterial->materialId = "parquet";
    const auto wall = WallData::Make();
    // The paint is on both sides of the wall and the door hangs in it twice, yet each should lead
    // to one request.
    wall->frontMaterial->materialId = wall->backMaterial->materialId = "paint";
    const auto door = Data::New<wallDataObject>();
    door->objectId = "door";
    wall->inWallObjects = {door, door};
    room->WallData = {wall};
    loading.SetAssetMaterialData(std::vector{room});
    loading.LoadMaterialData();
    // The floor and the wall ask for the -high files, the skirting for -low. The door has no
    // materials and brings only its model.
    EXPECT_THAT(server.asked, UnorderedElementsAre("model", "parquet/parquet-high", "skirting/skirting-low",
                                                   "paint/paint-high"));
}

}  // namespace
}  // namespace app
