/*
 * Checks into which pieces a moulding is cut by what hangs on its wall, and how each piece shows
 * its material. The fixture takes the wall of a room that runs along x, so that a piece can be
 * read as an interval of x. The tests hang products with HangAt and compare what Pieces reads from
 * the active sections with the expected intervals. Nothing asks for a rebuild in between: hanging,
 * destroying, hiding and showing have to update the moulding by themselves.
 */
#include "app/home/shell/molding_entity.h"

#include "app/home/moldings/wall_moldings.h"
#include "app/home/shell/wall_visibility.h"
#include "app/home/test_products.h"

namespace app::test {
namespace {

using engine::Shared;
using testing::ElementsAre;
using testing::FloatNear;
using testing::Pair;

constexpr WallMoldings::Place BASEBOARD{MoldingKind::Baseboard, true},
    CORNICE{MoldingKind::CeilingCornice, true};

class MoldingEntityTest : public ProductsTest {
protected:
    WallObject3dEntity& HangAt(float x, const std::shared_ptr<ObjectJson>& product, bool isInFront = true) {
        WallObject3dEntity& object = Hang(product, wall, {x, 0, 3});
        if (isInFront) return object;
        // It is taken off before it turns and added again afterwards, so that the wall takes it in
        // with its new facing.
        wall.GetWallAssets().RemoveObjectFromWall(object, true);
        object.TurnAround();
        wall.GetWallAssets().AddObjectToWall(object);
        return object;
    }
    // From where to where along the wall each visible piece goes.
    static std::vector<std::pair<float, float>> Pieces(const MoldingEntity& molding) {
        std::vector<std::pair<float, float>> pieces;
        for (const MoldingSection& section : molding.GetSections()) {
            // Sections that are not needed can stay in the list switched off, so only active ones
            // count.
            if (!section.moldingObject->IsActive()) continue;
            const float start = section.moldingObject->pose.Position().x;
            // The x scale is the length in metres. Adding it to x is right only because this wall
            // runs along x.
            pieces.push_back({start, start + section.moldingObject->pose.LocalScale().x});
        }
        return pieces;
    }
    static auto Piece(float from, float to) { return Pair(FloatNear(from, 1e-4f), FloatNear(to, 1e-4f)); }

    WallEntity& wall = WallOf(home.Rectangle(0, 0, 8, 3), 1);  // from (0, 3) to (8, 3)
    // Initialised from the wall, so it has to stay declared below it.
    WallMoldings& moldings = *wall.GetWallMoldings();
};

TEST_F(MoldingEntityTest, BaseboardsStopAtDoorsAndAtWardrobesOnTheirFace) {
    const MoldingEntity& baseboard = *moldings.GetMolding(BASEBOARD);
    EXPECT_THAT(Pieces(baseboard), ElementsAre(Piece(0, 8)));
    const auto door = AddProduct("door", {"puerta"});  // all are a metre long
    WallObject3dEntity &right = HangAt(6, door), &left = HangAt(2, door);
    EXPECT_THAT(Pieces(baseboard), ElementsAre(Piece(0, 1.5f), Piece(2.5f, 5.5f), Piece(6.5f, 8)));

    const auto wardrobe = AddProduct("wardrobe", {"armario empotrado"});
    HangAt(4, wardrobe, false);
    HangAt(4, AddProduct("picture", {"cuadros"}));
    EXPECT_EQ(Pieces(baseboard).size(), 3u);
    WallObject3dEntity& inFront = HangAt(4, wardrobe);
    // The wardrobe takes 3.5 to 4.5 out of the piece from 2.5 to 5.5, which makes two of it.
    EXPECT_EQ(Pieces(baseboard).size(), 4u);

    moldings.SetMoldingId(CORNICE, MoldingsId::baseboardCurve);
    EXPECT_THAT(Pieces(*moldings.GetMolding(CORNICE)), ElementsAre(Piece(0, 8)));

    for (WallObject3dEntity* one : {&right, &left, &inFront}) one->DestroyMe();
    wall.GetWallVisibility().SetHideWall();
    EXPECT_TRUE(Pieces(baseboard).empty());
    wall.GetWallVisibility().SetShowWall();
    EXPECT_THAT(Pieces(baseboard), ElementsAre(Piece(0, 8))) << "what is left of the others stays hidden";
}

TEST_F(MoldingEntityTest, DoorsSideBySideLeaveNoPieceBetweenThem) {
    const auto door = AddProduct("door", {"puerta"});
    for (const float x : {3.0f, 3.9f, 7.6f}) HangAt(x, door);
    // The first two doors cover 2.5 to 3.5 and 3.4 to 4.4, which overlap and leave one gap. The
    // third covers 7.1 to 8.1, beyond the wall's end at 8, so nothing follows it.
    EXPECT_THAT(Pieces(*moldings.GetMolding(BASEBOARD)), ElementsAre(Piece(0, 2.5f), Piece(4.4f, 7.1f)));
}

TEST_F(MoldingEntityTest, AScalableDoorInterruptsItByTheSizeThatItWasGiven) {
    const auto door = AddProduct("door", {"Puerta escalable"});
    door->info.newDimensions = {.height = 2000, .length = 2000, .width = 100};
    HangAt(4, door);
    EXPECT_THAT(Pieces(*moldings.GetMolding(BASEBOARD)), ElementsAre(Piece(0, 3), Piece(5, 8)));
}

TEST_F(MoldingEntityTest, EveryPieceRepeatsItsPictureByItsLength) {
    MoldingEntity& baseboard = *moldings.GetMolding(BASEBOARD);
    auto oak = Shared<engine::Material>::Make();
    oak->SetTiling({3, 2});
    baseboard.SetMaterial(oak);
    HangAt(2.5f, AddProduct("door", {"puerta"}));  // leaves two metres before it and five behind
    const auto tiling = [&](int piece) { return baseboard.GetSections().at(piece).GetMaterial()->Tiling(); };
    EXPECT_FLOAT_EQ(tiling(0).x, 3 * 2 / 39.37f);
    EXPECT_FLOAT_EQ(tiling(1).x, 3 * 5 / 39.37f);
    EXPECT_FLOAT_EQ(tiling(1).y, 2 / 39.37f);
    // The pieces have to tile copies of their own, not the material that was handed in.
    EXPECT_EQ(oak->Tiling().x, 3) << "others may show it, too";
}

}  // namespace
}  // namespace app::test
