/*
 * Runs furniture edits through the job history and compares the home with what it was before undo
 * and redo. One test makes long random sequences; the others look at single promises: what is
 * spoken, what happens without memory, which room owns an object and how piles come down. The
 * fixture gives each of them a room and a product. Frames are run between the steps, as some of
 * the work is done in later ones.
 */
#include <random>

#include "app/commands/job_manager.h"
#include "app/commands/objects/entity_removal_job_command.h"
#include "app/commands/objects/object_3d_installation_job_command.h"
#include "app/commands/objects/object_3d_transformation_job_command.h"
#include "app/core/settings/graphics_quality.h"
#include "app/home/objects/object_3d_entity.h"
#include "app/home/test_products.h"
#include "app/view/scenery.h"
#include "engine/voice.h"

namespace app::test {
namespace {

using engine::Quaternion;
using engine::Vector3;

class FurnitureEditsTest : public ProductsTest {
protected:
    FurnitureEditsTest() {
        StopMetrics();
        home.Rectangle(0, 0, 6, 4);
    }

    // What stands in the home, from left to right.
    static std::vector<std::string> Furniture() {
        std::vector<std::string> furniture;
        for (const Object3dEntity* one : Entities(Home::Scene().GetAssets())) {
            // Two decimals and whole degrees keep tiny differences in the numbers from counting as
            // changes.
            const Vector3 place = one->Pose().Position();
            furniture.push_back(fmt::format("{} at {:.2f}, {:.2f}, turned {:.0f}", one->m_objectJson->_id,
                                            place.x, place.z, one->Pose().EulerAngles().y));
        }
        // Sorted as text, so that the order in which the scene lists its objects, which undo may
        // change, doesn't matter.
        std::sort(furniture.begin(), furniture.end());
        return furniture;
    }
    // From 0 to 5.9 and from 0 to 3.9, which keeps within the room of 6 by 4.
    Vector3 AnyPlace() { return {Any(60) * 0.1f, 0, Any(40) * 0.1f}; }
    float Any(int count) { return static_cast<float>(random() % static_cast<unsigned>(count)); }

    void Edit() {
        const auto all = Entities(Home::Scene().GetAssets());
        JobCommand command;
        // With fewer than three objects it always adds one, so there is something to remove or
        // move. Otherwise adding, removing and moving have a chance of one third each.
        if (all.size() < 3 || random() % 3 == 0) {
            command = std::make_shared<Object3dInstallationJobCommand>(AnyPlace(), product);
        } else if (Object3dEntity& one = *all[random() % all.size()]; random() % 2) {
            command = std::make_shared<EntityRemovalJobCommand>(one);
        } else {
            const ObjectPose pose{AnyPlace(), Quaternion::Euler(0, Any(360), 0)};
            command = std::make_shared<Object3dTransformationJobCommand>(one, ObjectPose::Of(one), pose);
        }
        JobManager::Instance()->AddJob(std::move(command));
    }

    // A fixed seed: a failure comes back at the same edit in the next run.
    std::mt19937 random{7};
    std::shared_ptr<ObjectJson> product = AddProduct("table", {"objeto"});
};

TEST_F(FurnitureEditsTest, AnyOrderOfUndoAndRedoGivesBackWhatWas) {
    const auto jobs = JobManager::Instance();
    // The first entry is the home before any edit, so states[now] is what must be seen after now
    // edits.
    std::vector<std::vector<std::string>> states{Furniture()};  // after each edit
    size_t now = 0;
    for (int i = 0; i < 400; ++i) {
        const auto choice = random() % 3;
        if (choice == 0 && !jobs->GetUndoActions().empty()) {
            jobs->UndoJob();
            --now;
        } else if (choice == 1 && !jobs->GetRedoActions().empty()) {
            jobs->RedoJob();
            ++now;
        } else {
            Edit();
            // A new edit drops what could have been redone. With five states and now at 2, the
            // first three are kept and the new one becomes the fourth, at index 3.
            states.resize(++now);
            states.push_back(Furniture());
        }
        ASSERT_EQ(Furniture(), states[now]) << "edit " << i;
        home.application.Frames(15);  // what has left the history is let go of, one a frame
    }
}

TEST_F(FurnitureEditsTest, WhoeverCantSeeTheHomeHearsWhetherFurnitureStandsInIt) {
    std::vector<std::string> told;
    // The recorder holds a reference to the local list, so the former function is put back before
    // the test ends.
    const auto before =
        std::exchange(engine::Voice::say, [&](const std::string& text) { told.push_back(text); });
    product->name = "Mesa";
    const auto jobs = JobManager::Instance();
    // The room is 6 wide: x 3 is within it, x 9 is outside.
    for (const float x : {3.0f, 9.0f}) {
        jobs->AddJob(std::make_shared<Object3dInstallationJobCommand>(Vector3{x, 0, 2}, product));
        home.application.Frames(15);
    }
    jobs->UndoJob();
    engine::Voice::say = before;
    const std::string outside = "Añadido fuera de las habitaciones: Mesa";
    // The undone object is hidden by now, yet its text still says that it was outside.
    EXPECT_EQ(told, (std::vector<std::string>{"Añadido: Mesa", outside, "Deshecho: " + outside}));
}

TEST_F(FurnitureEditsTest, AProductThatThereIsNoMemoryForLeavesTheHistoryAsItIs) {
    const auto jobs = JobManager::Instance();
    const auto place = [&] {
        jobs->AddJob(std::make_shared<Object3dInstallationJobCommand>(AnyPlace(), product));
        home.application.Frames(2);
    };
    place();
    // Leaves one edit to redo, which the refused one below must not clear.
    jobs->UndoJob();
    home.application.Frames(2);
    HardwareSpecifications::Instance().SystemMemorySize = 100;
    // All 100 are allocated, so that MayBegin refuses the next product.
    home.application.device.memory = {.allocated = 100, .reserved = 0, .reservedUnused = 0};
    place();
    EXPECT_EQ(Furniture().size(), 0u);
    EXPECT_TRUE(jobs->GetUndoActions().empty());
    // Redo still works without free memory, as it only shows the parked object again.
    jobs->RedoJob();
    EXPECT_EQ(Furniture().size(), 1u);
}

// Of what is placed right within a wall, either room could be the owner.
TEST_F(FurnitureEditsTest, WhatIsPlacedOrMovedAgainBelongsToTheSameRoom) {
    auto& owner = *home.Rectangle(6, 0, 6, 4).GetLocationBehaviour();
    const auto jobs = JobManager::Instance();
    const auto expectSameOwner = [&](JobCommand command) {
        jobs->AddJob(std::move(command));
        // Given to the second room by hand, although it stands at x 3 or 2 in the first. A redo
        // that looked for the room by position would choose the wrong one.
        owner.AddObject3dNode(Entities(Home::Scene().GetAssets()).front()->GetEntityNode());
        home.application.Frames(2);
        jobs->UndoJob();
        home.application.Frames(2);
        jobs->RedoJob();
        home.application.Frames(2);
        EXPECT_EQ(owner.GetAllFloorObjects().size(), 1u);
    };
    expectSameOwner(std::make_shared<Object3dInstallationJobCommand>(Vector3{3, 0, 2}, product));
    Object3dEntity& object = *Entities(Home::Scene().GetAssets()).front();
    expectSameOwner(std::make_shared<Object3dTransformationJobCommand>(object, ObjectPose::Of(object),
                                                                       ObjectPose{{2, 0, 2}, {}}));
}

TEST_F(FurnitureEditsTest, WhatStoodOnARemovedTableComesDown) {
    MakeScenery();  // with the ground
    const auto put = [&](const char* kind, Vector3 place) {
        Object3dEntity& object = Place(AddProduct(kind, {kind}), place);
        // Waits for the model: the next object is to rest on this one, and a lamp comes down only
        // once it has its size.
        home.application.Until([&] { return IsShown(object); });
        return &object;
    };
    // All are two metres high; the lamp hangs just above the cupboard.
    const std::vector<Object3dEntity*> all = {put("objeto", {2, 0, 2}), put("objeto", {2, 2, 2}),
                                              put("decoracion", {2.3f, 4, 2}),
                                              put("decoracion", {2.3f, 6, 2}), put("techo", {1.7f, 6, 2})};
    const auto heights = [&] {
        // Rounded to centimetres, so that the lists can be compared exactly.
        std::vector<float> list;
        for (const auto* one : all) list.push_back(engine::Round(one->Pose().Position().y * 100) / 100);
        return list;
    };
    const auto remove = [&](Object3dEntity* object) {
        JobManager::Instance()->AddJob(std::make_shared<EntityRemovalJobCommand>(*object));
        home.application.Frames(2);
        return heights();
    };
    const auto before = heights();
    // The lamp was placed at 6 and, being 2 high, hangs at 4.
    EXPECT_EQ(before, (std::vector<float>{0, 2, 4, 6, 4}));
    // Without the second cupboard, what stood at 4 and 6 comes down to 2 and 4; without the first,
    // to 0 and 2. Removed objects are only parked and still report their old heights, and the lamp
    // stays at 4 throughout.
    const std::vector<float> ontoCupboard{0, 2, 2, 4, 4}, ontoFloor{0, 2, 0, 2, 4};
    EXPECT_EQ(remove(all[1]), ontoCupboard);
    EXPECT_EQ(remove(all[0]), ontoFloor);
    // Undoing goes back through the same heights in reverse: first the lower cupboard returns,
    // then the upper one.
    for (const auto& expected : {ontoCupboard, before}) {
        JobManager::Instance()->UndoJob();
        home.application.Frames(2);
        EXPECT_EQ(heights(), expected);
    }
    JobManager::Instance()->RedoJob();
    EXPECT_EQ(heights(), ontoCupboard);
}

}  // namespace
}  // namespace app::test
