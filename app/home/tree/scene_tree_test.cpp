/*
 * Checks the scene tree through real rooms: what the walks find and in which order, what parking
 * and bringing back do to it, and what is left after destruction. The tests draw rectangles with
 * test::Home, change something and compare the lists that the scene then gives. Order matters in
 * most lists, as a node that is added again goes to the end of its group. The last test is about
 * the components of an entity, of which a family may have one class at a time.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "app/core/broker_event_manager.h"
#include "app/home/entity_component.h"
#include "app/home/rooms/test_rooms.h"
#include "app/home/shell/vertex_entity.h"
#include "app/home/shell/wall_entity.h"
#include "app/home/shell/wall_visibility.h"
#include "app/home/tree/scene_hierarchy_builder.h"

namespace app {
namespace {

using engine::Ref;
using engine::Scene;
using engine::SceneObject;
using test::Entities;
using testing::ElementsAre;
using testing::IsEmpty;

// Has a fresh home for each test, and the two halves of undoing: taking an entity out of its room
// and putting it back.
class SceneTreeTest : public testing::Test {
protected:
    static void Park(Entity& entity) {
        // The node moves to the undo group, out of reach of the walks over rooms and walls, but
        // the entity lives on.
        SceneHierarchyBuilder::Instance().AddUndoCommandNode(entity.GetEntityNode());
        entity.GetEntityNode()->SetVisibility(false);
    }
    static void BringBack(Entity& entity) {
        entity.GetEntityNode()->SetVisibility(true);
        // The entity finds its own way back to the group it belongs to, where it then stands last.
        entity.RelocateNode();
    }

    test::Home home;
};

TEST_F(SceneTreeTest, RoomsComeWithThoseInsideThem) {
    // A corner and a size each: the bath reaches from 1 to 5 and so lies in the flat, the shower
    // from 2 to 3.5 in the bath, the closet from 7 to 9 in the flat again. The garage starts at
    // 20, outside.
    Location& flat = home.Rectangle(0, 0, 10, 10);
    Location& bath = home.Rectangle(1, 1, 4, 4);
    Location& shower = home.Rectangle(2, 2, 1.5f, 1.5f);
    Location& closet = home.Rectangle(7, 7, 2, 2);
    Location& garage = home.Rectangle(20, 0, 4, 4);
    EXPECT_THAT(Entities(home.Scene().GetLocations()), ElementsAre(&flat, &bath, &shower, &closet, &garage));
    EXPECT_THAT(Entities(flat._sceneLocationNode->NestedLocationsOnlySons()), ElementsAre(&bath, &closet));
    // Unlike the node's own walk, this list begins with the room that was asked about.
    EXPECT_THAT(home.Scene().GetNestedLocations(flat),
                ElementsAre(Ref(flat), Ref(bath), Ref(shower), Ref(closet)));
    // Five rooms with four walls each.
    EXPECT_EQ(home.Scene().GetWallsCount(), 20);
    EXPECT_EQ(flat._sceneLocationNode->Walls().Count(), 4) << "without those of the rooms inside";

    // The three rooms inside go along with the flat, since they hang below its node.
    Park(flat);
    EXPECT_THAT(Entities(home.Scene().GetLocations()), ElementsAre(&garage));
    // The garage's corners alone are left.
    EXPECT_EQ(home.Scene().GetVertices().Count(), 4);
    EXPECT_THAT(Entities(home.Scene().GetUndoObjectEntities()), ElementsAre(&flat));

    BringBack(flat);
    // The flat now stands behind the garage, with the rooms inside it in their old order.
    EXPECT_THAT(Entities(home.Scene().GetLocations()), ElementsAre(&garage, &flat, &bath, &shower, &closet));
    EXPECT_THAT(Entities(home.Scene().GetUndoObjectEntities()), IsEmpty());
    // The inner rooms were not moved themselves, so their tie to the flat has outlasted the trip.
    EXPECT_EQ(bath._sceneLocationNode->GetParentLocationNode(), flat._sceneLocationNode);
}

TEST_F(SceneTreeTest, WhatComesBackStandsLastInItsRoom) {
    Location& room = home.Rectangle(0, 0, 4, 3);
    const auto walls = Entities(room._sceneLocationNode->Walls());
    ASSERT_EQ(walls.size(), 4u);

    Park(*walls[0]);
    EXPECT_FALSE(walls[0]->Owner().IsActive());
    EXPECT_THAT(Entities(home.Scene().GetWalls()), ElementsAre(walls[1], walls[2], walls[3]));
    BringBack(*walls[0]);
    // Hiding a wall in this way leaves its node where it is, unlike parking.
    walls[1]->GetWallVisibility().SetHideWall();
    EXPECT_THAT(Entities(home.Scene().GetWalls()), ElementsAre(walls[1], walls[2], walls[3], walls[0]))
        << "hidden ones count as well";
}

TEST_F(SceneTreeTest, ARoomsObjectsLieInItsGroups) {
    const Location& room = home.Rectangle(0, 0, 4, 3);
    std::vector<std::string> groups;
    // Children come in the order in which the groups were made.
    for (const auto& child : room._sceneLocationNode->Children())
        groups.push_back(child->GetGameObject()->name);
    EXPECT_THAT(groups,
                ElementsAre("Wall Group Node", "Vertex Group Node", "Floor Group Node", "Ceiling Group Node",
                            "FloorObject Group Node", "WallObject Group Node", "Nested Location Group"));
    const WallEntity& wall = *Entities(home.Scene().GetWalls())[0];
    EXPECT_EQ(wall.Owner().Parent()->name, "Wall Group Node");
    EXPECT_EQ(wall.Owner().pose.Position(), engine::Vector3()) << "walls are shaped where they stand";
}

TEST_F(SceneTreeTest, ClearingDestroysEverythingOnce) {
    Location& outer = home.Rectangle(0, 0, 10, 10);
    home.Rectangle(1, 1, 4, 4);
    // A parked room lies outside the walks, yet has to be destroyed with the rest.
    Park(home.Rectangle(20, 0, 4, 4));
    home.application.Frames(2);

    struct Counter : engine::Object {
        int count = 0;
        void Count() { ++count; }
    } warnings;
    // Counts how often listeners are warned that something is about to be destroyed.
    BrokerEventManager::preventDestroyEvent.Add(&warnings, &Counter::Count);
    const std::vector<Ref<Entity>> entities = [] {
        std::vector<Ref<Entity>> all;
        for (Entity* one :
             WorldManager::Instance()->GetRoot().GetAllBelow<Entity>(engine::Inactive::Include)) {
            all.push_back(*one);
        }
        return all;
    }();
    // Guards the check below, which would prove little with a nearly empty list.
    ASSERT_GT(entities.size(), 30u);

    WorldManager::Instance()->CleanInventory();
    // One warning for each entity, and one that CleanInventory() raises itself. An entity cleaned
    // twice would make the count too high.
    EXPECT_EQ(warnings.count, static_cast<int>(entities.size()) + 1);
    for (const auto& entity : entities) EXPECT_FALSE(entity);
    EXPECT_EQ(home.Scene().GetLocationCount(), 0);
    EXPECT_EQ(home.Scene().GetWallsCount(), 0);
    EXPECT_THAT(Entities(home.Scene().GetUndoObjectEntities()), IsEmpty());
    EXPECT_TRUE(outer.IsDestroyed());

    // The tree must still be usable: the next project is built in the same one.
    home.Rectangle(0, 0, 4, 3);
    home.application.Frames(2);
    EXPECT_EQ(home.Scene().GetLocationCount(), 1);
    EXPECT_EQ(home.Scene().GetWallsCount(), 4);
}

TEST_F(SceneTreeTest, DestroyedEntitiesLeaveTheTree) {
    home.Rectangle(0, 0, 4, 3);
    const auto walls = home.Scene().GetWalls().ToList();
    // Two walls of the rectangle meet here, walls[0] and walls[1], as the checks below show.
    const Ref<VertexEntity> corner = walls[0]->m_endVertex;
    const std::weak_ptr<SceneNode> node = walls[0]->GetEntityNode();
    walls[0]->DestroyMe();
    EXPECT_EQ(home.Scene().GetWallsCount(), 3);
    EXPECT_TRUE(corner) << "another wall ends there";
    walls[1]->DestroyMe();
    EXPECT_FALSE(corner) << "a corner goes with its last wall";
    // Of four corners the one between the two destroyed walls is gone; the others still have a
    // wall.
    EXPECT_EQ(home.Scene().GetVertices().Count(), 3);
    home.application.Frames(1);
    // A weak pointer shows whether anything still holds the node, without holding it itself.
    EXPECT_TRUE(node.expired()) << "long sessions would gather them";
}

// --- What entities can do ---

struct Skill : EntityComponent {};
// Two classes of one family, to be asked for by their own type or by Skill.
struct Jump : Skill {};
struct Sprint : Skill {};

TEST_F(SceneTreeTest, AnEntityHasOneComponentOfAFamily) {
    Location& room = home.Rectangle(0, 0, 4, 3);
    EXPECT_EQ(room.GetEntityComponent<Skill>(), nullptr);
    const Jump& first = room.Owner().Add<Jump>();
    room.Owner().Add<Jump>();
    EXPECT_EQ(room.GetEntityComponent<Skill>(), &first) << "the first of a class counts";
    EXPECT_EQ(room.GetEntityComponent<Jump>(), &first);
    EXPECT_EQ(room.GetEntityComponent<Sprint>(), nullptr);

    room.Owner().Add<Sprint>();
    // With Jump and Sprint both present, Skill no longer names one class, and the question is
    // refused rather than answered by chance.
    EXPECT_THROW(room.GetEntityComponent<Skill>(), std::logic_error);
}

}  // namespace
}  // namespace app
