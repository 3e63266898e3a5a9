/*
 * Hangs products and boxes on one wall of a room of four by three metres and checks what the wall,
 * the room, the records and the plan make of them. Hang() does both steps that a new product
 * needs, making it and having the wall take it. Several tests then follow an object through
 * hiding, showing, destroying and loading, and measure the wall's surface or count its objects
 * after each step.
 */
#include "app/home/objects/vexa_wall_cube_entity.h"
#include "app/home/plan/wall_object_place_holder_controller.h"
#include "app/home/records/wall_data.h"
#include "app/home/rooms/wall_assets.h"
#include "app/home/shell/vertex_entity.h"
#include "app/home/test_products.h"
#include "app/view/cameras/orbit_camera_controller.h"
#include "app/view/cameras/pan_camera_controller.h"
#include "app/view/cameras/scene_camera_manager.h"
#include "app/view/scenery.h"
#include "engine/physics/box_collider.h"

namespace app::test {
namespace {

using engine::Quaternion;
using engine::Vector3;

class WallObjectEntityTest : public ProductsTest {
protected:
    // On the side of the room, looking into the wall.
    WallObject3dEntity& Hang(const std::shared_ptr<ObjectJson>& product, float along, float height = 0) {
        const Vector3 place = wall.m_startVertex->GetPosition() + wall.GetWallDirection() * along;
        WallObject3dEntity& object = WallObject3dEntityBuilder().InstantiateAsset3dEntity(
            product, {place.x, height, place.z}, Quaternion::LookRotation(wall.GetWallNormal(false)), wall);
        // The builder only attaches a new product; without this call the wall would have no
        // opening for it and would not list it.
        wall.GetWallAssets().AddObjectToWall(object);
        return object;
    }
    // Of the wall's front, in square metres, without its openings.
    float WallArea() const { return SurfaceOf(*wall.m_frontRenderer->GetMesh()); }

    // The room has to be declared before the wall, because members are initialised in this order
    // and the wall is looked up in the room.
    Location& room = home.Rectangle(0, 0, 4, 3);
    WallEntity& wall = WallOf(room, 1);  // from (0, 3) to (4, 3)
};

TEST_F(WallObjectEntityTest, HangsAtTheHeightOfItsKind) {
    struct Case {
        std::vector<engine::OptionalText> subType;
        float height;  // in millimetres
        WallAssetTypes kind;
        float hung;
    };
    // Blinds, decoration and mirrors depend on the product's height, the other kinds do not. The
    // picture of 2500 mm is taller than the decoration height of 1.9 and gives 0.6, the floating
    // one of 400 mm gives 1.5. The bay window also shows that its words are found despite the
    // capital letter.
    const std::vector<Case> cases{
        {{"Puertas de paso", "armario empotrado"}, 2000, WallAssetTypes::armario, 0},
        {{"Puertas de paso"}, 2000, WallAssetTypes::puerta, 0},
        {{"ventana"}, 1000, WallAssetTypes::ventana, 0.9f},
        {{"ventana", "Ventana mirador con persiana"}, 1000, WallAssetTypes::ventana, 0.1f},
        {{"cortinas y estores"}, 2400, WallAssetTypes::cortina, 0},
        {{"estores"}, 1800, WallAssetTypes::estor, 0.7f},
        {{"cuadros"}, 2500, WallAssetTypes::otros, 0.6f},
        {{"objetos de pared flotantes"}, 400, WallAssetTypes::otros, 1.5f},
        {{"mesas de escritorio de pared"}, 700, WallAssetTypes::mesaPared, 0.9f},
        {{"espejos de pared"}, 900, WallAssetTypes::espejo, 1},
        {{"radiadores"}, 600, WallAssetTypes::pared, 1.8f},
    };
    for (const Case& one : cases) {
        const auto product = AddProduct(one.subType[0], one.subType);
        // The height must be changed before Hang(), since m_height is computed once while the
        // object is made.
        product->info.dimensions.height = one.height;
        const WallObject3dEntity& object = Hang(product, 2);
        EXPECT_EQ(object.m_wallAssetTypeSelected, one.kind) << one.subType[0];
        EXPECT_FLOAT_EQ(object.m_height, one.hung) << one.subType[0];
    }
}

TEST_F(WallObjectEntityTest, ADoorOpensItsWallWhileItIsThere) {
    const float whole = WallArea();
    WallObject3dEntity& door = Hang(AddProduct("door", {"puerta"}), 1);  // one metre by two
    // The opening is as large as the door, 1 * 2 = 2 square metres.
    EXPECT_NEAR(WallArea(), whole - 2, 1e-3f);
    EXPECT_EQ(room._sceneLocationNode->WallObjects3D().Count(), 1);
    door.HideMe();
    EXPECT_NEAR(WallArea(), whole, 1e-3f);
    // The door now reaches from 2.2 to 4.2 metres. The opening of one square metre expected below
    // is the lower half, which still lies within the wall.
    door.Pose().Translate({0, 2.2f, 0});
    door.ShowMe();
    EXPECT_NEAR(WallArea(), whole - 1, 1e-3f) << "where it is now, half of it is above the wall";
    door.DestroyMe();
    EXPECT_NEAR(WallArea(), whole, 1e-3f);
    EXPECT_TRUE(wall.GetWallAssets().GetAllAttachedWallObjects().empty());
}

TEST_F(WallObjectEntityTest, ScalableOnesHaveTheSizeThatTheUserGaveThem) {
    const auto product = AddProduct("window", {"ventana", "Ventana escalable"});
    product->info.BBdimensions = {.height = 2050, .length = 1050};
    const Vector3 size{1200, 3000, 500};
    WallObject3dEntity& window =
        Hang(product->InSize({.height = size.y, .length = size.x, .width = size.z}), 2);
    // The model measures 1000 by 2000, so 1200 / 1000 = 1.2 and 3000 / 2000 = 1.5. The width of
    // 500 leaves the depth at 1.
    EXPECT_EQ(window.m_meshRenderer->Pose().LocalScale(), (Vector3{1.2f, 1.5f, 1}));
    const auto record = std::dynamic_pointer_cast<wallDataObject>(window.GetData(true));
    EXPECT_EQ(record->newDimensions, size);
    // The first window has to go, so that the one at index 0 below can only be the one made from
    // the record.
    window.DestroyMe();
    ASSERT_TRUE(WallObject3dEntityBuilder().InstantiateWallAsset3dById(wall, record));
    EXPECT_EQ(wall.GetWallAssets().m_InWallObjectsAttached.at(0)->ObjectDimensions, size);
    EXPECT_EQ(product->GetNewLength(), 1050) << "the next one is of the catalogue's size";

    WallObject3dEntity& picture = Hang(AddProduct("picture", {"cuadros"}), 3);
    // A product of fixed size gets the scale of the base class, which mirrors x.
    EXPECT_EQ(picture.m_meshRenderer->Pose().LocalScale(), (Vector3{-1, 1, 1}));
    EXPECT_TRUE(dynamic_cast<engine::BoxCollider*>(picture.m_meshCollider.Get()));
    WallObject3dEntity& shelf = Hang(AddProduct("shelf", {"Estanterias de pared"}), 3);
    // Shelves need the exact shape, since things are put on them; the picture above makes do with
    // a box.
    EXPECT_TRUE(dynamic_cast<engine::MeshCollider*>(shelf.m_meshCollider.Get()));
}

TEST_F(WallObjectEntityTest, BoxesComeBackWithUndoAndAreStored) {
    const Vector3 place{2, 1, 2.95f};
    VexaWallCubeEntity& box =
        GenerateWallCubeAction{.dimensions = {1, 0.5f, 0.4f},
                               .positionInWall = place,
                               .finalRotation = Quaternion::LookRotation(Vector3::Forward()),
                               .wallToBeAttached = wall}
            .GenerateShape();
    // The position is the middle of the lower edge of the back: x runs 0.5 to either side of 2, y
    // goes up from 1 to 1.5, and z comes from 2.95 into the room by the depth of 0.4.
    EXPECT_EQ(box.GetRendererBounds().min, (Vector3{1.5f, 1, 2.55f}));
    EXPECT_EQ(box.GetRendererBounds().max, (Vector3{2.5f, 1.5f, 2.95f}));
    EXPECT_FLOAT_EQ(box.m_height, 1.4f);
    VexaWallCubeEntity& column = GenerateWallCubeAction{.dimensions = {1, 2.4f, 0.4f},
                                                        .positionInWall = {},
                                                        .finalRotation = {},
                                                        .wallToBeAttached = wall}
                                     .GenerateShape();
    EXPECT_FLOAT_EQ(column.m_height, 0.5f) << "higher than such things usually hang";
    // Only the height of the column matters here. It goes before the records are counted, so that
    // they hold the first box alone.
    column.DestroyMe();
    const auto stored = [&] {
        return std::dynamic_pointer_cast<WallData>(wall.GetData(false))->inWallObjects;
    };
    box.HideMe();
    EXPECT_EQ(stored().size(), 0u);
    // Relocating a hidden box must not bring it back to the wall, and showing it twice must not
    // list it twice. One record at the end covers both.
    box.RelocateNode();
    box.ShowMe();
    box.ShowMe();
    ASSERT_EQ(stored().size(), 1u);

    const auto record = std::dynamic_pointer_cast<VexaWallDataObject>(stored()[0]);
    ASSERT_TRUE(record);
    // The record outlives the box, because the shared pointer holds it. Destroying the box first
    // leaves the restored one as the single object in the room.
    box.DestroyMe();
    WallObject3dEntityBuilder().InstantiateWallAsset3dById(wall, record);
    const auto again = room._sceneLocationNode->AllTypesOfWallObjects().ToList();
    ASSERT_EQ(again.size(), 1u);
    EXPECT_EQ(again[0]->GetId(), record->id);
    EXPECT_EQ(again[0]->GetRendererBounds().min, (Vector3{1.5f, 1, 2.55f}));
    // The face is not handed to the new box but found again by the wall, so this compares a fresh
    // result with the stored one.
    EXPECT_EQ(dynamic_cast<WallObjectEntity&>(*again[0]).isInFrontFaceOfWall, record->isFrontFace);
}

TEST_F(WallObjectEntityTest, ThePlanPicksItOnlyWhileThePlanIsShown) {
    MakeScenery();
    home.application.Frames(1);
    auto& cameras = *SceneCameraManager::mainCamera->Get<SceneCameraManager>();
    cameras.SetMode(cameras.panController.get(), false, false);
    WallObject3dEntity& door = Hang(AddProduct("door", {"puerta"}), 1);
    // The reference is kept while the door is hidden and shown again, so the last check looks at
    // the same collider.
    const auto& symbol =
        *door.Owner().GetBelow<WallObjectPlaceHolderController>()->Get<engine::BoxCollider>();
    EXPECT_TRUE(symbol.IsEnabled());
    door.HideMe();
    // The view changes while the door is hidden, so its symbol has to catch up with the current
    // view when the door is shown.
    cameras.SetMode(cameras.orbitController.get(), false, false);
    door.ShowMe();
    EXPECT_FALSE(symbol.IsEnabled()) << "undone in another view";
}

TEST_F(WallObjectEntityTest, InThePlanOnlyADoorThatSwingsReachesIntoTheRoom) {
    // Measures the depth of the symbol's mesh in its own space, where z points through the wall.
    // The category is also a sub type, which is what tells sliding doors from others.
    const auto reach = [this](const char* category, float along) {
        const WallObject3dEntity& door = Hang(AddProduct(category, {"puerta", category}), along);
        const auto& symbol = *door.Owner().GetBelow<WallObjectPlaceHolderController>();
        return symbol.Get<engine::MeshRenderer>()->GetMesh()->LocalBounds().Size().z;
    };
    // The swing of the door takes the symbol more than a metre into the room, while a sliding door
    // stays within the thickness of the wall.
    EXPECT_GT(reach("puertas interiores", 1), 1);
    EXPECT_LE(reach("puertas correderas", 3), BuildMeasures::GetWidth());
}

TEST_F(WallObjectEntityTest, AStoredWallHasItsObjectsAgain) {
    Hang(AddProduct("door", {"puerta"}), 1);
    // With "pared" as its first sub type the picture is moved off the wall's face when it is made.
    // The place read below already includes this, so the reload must apply the move exactly once.
    const WallObject3dEntity& picture = Hang(AddProduct("picture", {"pared", "cuadros"}), 3, 1);
    const Vector3 place = picture.Pose().Position();
    const auto unknown = Data::New<wallDataObject>();
    unknown->objectId = "no longer sold";
    const auto record = std::dynamic_pointer_cast<LocationData>(room.GetData(true));
    // A record of a product that the catalogue does not have goes in last. Loading has to skip it
    // and still restore the other two in their order.
    record->WallData[1]->inWallObjects.push_back(unknown);
    room.DestroyMe();

    Location& again = LocationDataBuilder::BuildLocation(*record);
    const auto objects = again._sceneLocationNode->WallObjects3D().ToList();
    ASSERT_EQ(objects.size(), 2u);
    EXPECT_EQ(objects[0]->m_objectJson->_id, "door");
    EXPECT_EQ(objects[1]->m_objectJson->_id, "picture");
    EXPECT_EQ(objects[1]->Pose().Position(), place);
    EXPECT_EQ(WallOf(again, 1).GetWallAssets().m_InWallObjectsAttached.size(), 1u);
}

}  // namespace
}  // namespace app::test
