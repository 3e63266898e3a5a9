// The buttons beside what is selected: which there are, what they do and where they stand.
#include <random>

#include "app/commands/test_edits.h"
#include "app/core/texts/location_controller.h"
#include "app/editing/actions/entity_popup_scene_buttons_controller.h"
#include "app/editing/actions/popup_menu_buttons_entity_component.h"
#include "app/editing/edition_manager.h"
#include "app/editing/picking/picker_mode.h"
#include "app/home/shell/wall_visibility.h"
#include "app/interface.h"
#include "app/ui/events/panel_events.h"
#include "app/ui/events/popup_events.h"
#include "app/ui/free_view.h"
#include "app/ui/hint_popup_controller.h"
#include "app/view/cameras/scene_camera_manager.h"
#include "app/view/scenery.h"
#include "engine/physics/box_collider.h"
#include "engine/ui/rect_transform.h"
#include "headless/robot.h"

namespace app::test {
namespace {

using engine::Vector2;
using engine::Vector3;

// A room of five corners, three of them between equal walls, with a neighbour to its right.
class EntityButtonsTest : public testing::Test {
protected:
    EntityButtonsTest() {
        MakeInterface();
        EditionManager::Instance();
        home.application.Frames();
        camera.Get<engine::Camera>()->SetOrthographicSize(5);
        camera.Pose().SetPosition({4, 12.5f, 2});
    }

    std::vector<std::string> ButtonsOf(Entity& entity) {
        EntityPopupSceneButtonsController::Instance()->ShowEntityPopup(entity);
        home.application.Frames(2);
        std::vector<std::string> names;
        for (const char* name : {"Dividir", "Ocultar", "Mostrar", "Pared alta", "Muro de 1 m", "Pintar",
                                 "Quitar esquina", "Mostrar paredes", "Cambiar suelo", "Quitar"}) {
            if (user.CanUse(name)) names.push_back(name);
        }
        return names;
    }
    void Press(Entity& entity, const char* button) {
        EntityPopupSceneButtonsController::Instance()->ShowEntityPopup(entity);
        home.application.Frames(2);
        user.Tap(button);
        home.application.Frames(3);
    }

    Home home;
    SceneCameraManager& camera = MakeScenery();
    headless::Robot user{home.application};
    Location& room = home.Build({{0, 0, 0}, {0, 0, 4}, {3, 0, 4}, {4, 0, 3}, {4, 0, 0}});
    Location& neighbour = home.Rectangle(4, 0, 3, 3);
};

using Names = std::vector<std::string>;

TEST_F(EntityButtonsTest, OfferWhatMakesSense) {
    WallEntity &outer = WallOf(room, 0), &between = WallOf(room, 3);
    EXPECT_EQ(ButtonsOf(outer), (Names{"Dividir", "Muro de 1 m", "Pintar"}));
    EXPECT_EQ(ButtonsOf(between), (Names{"Dividir", "Ocultar", "Muro de 1 m", "Pintar"}));
    EXPECT_EQ(ButtonsOf(room), (Names{"Cambiar suelo", "Quitar"}));
    EXPECT_EQ(ButtonsOf(*outer.m_endVertex), Names{"Quitar esquina"});
    EXPECT_EQ(ButtonsOf(*WallOf(neighbour, 1).m_endVertex), Names{}) << "four corners have to stay";
    EXPECT_EQ(ButtonsOf(*between.m_startVertex), Names{}) << "of the neighbour, too";
    Location& around = home.Build({{20, 0, 0}, {20, 0, 4}, {24, 0, 4}, {24, 0, 2}, {22, 0, 2}, {22, 0, 0}});
    Location& inNotch = home.Rectangle(22.5f, -1, 2, 2.5f);
    EXPECT_EQ(ButtonsOf(*WallOf(around, 4).m_endVertex), Names{"Quitar esquina"}) << "nothing is in the way";
    EXPECT_EQ(ButtonsOf(*WallOf(around, 4).m_startVertex), Names{}) << "the new wall would cross a room";
    Location& pointed = home.Build({{20, 0, 9}, {20, 0, 9.8f}, {40, 0, 14}, {40, 0, 9}, {30, 0, 9}});
    EXPECT_EQ(ButtonsOf(*WallOf(pointed, 1).m_endVertex), Names{})
        << "the new wall would lie on the next one";
    around.DestroyMe();
    inNotch.DestroyMe();
    pointed.DestroyMe();

    Press(between, "Ocultar");
    EXPECT_EQ(ButtonsOf(between), Names{"Mostrar"});
    EXPECT_EQ(ButtonsOf(neighbour), (Names{"Mostrar paredes", "Cambiar suelo", "Quitar"}));
    Press(neighbour, "Mostrar paredes");
    EXPECT_FALSE(between.GetWallVisibility().GetIsHideWall());

    Press(outer, "Muro de 1 m");
    EXPECT_EQ(ButtonsOf(outer), (Names{"Dividir", "Pared alta", "Pintar"}));
    EXPECT_EQ(ButtonsOf(*outer.m_endVertex), Names{}) << "its walls aren't alike";

    Hang(Product("puerta", 800, 2000, 100), WallOf(neighbour, 0), {4, 0, 1.5f})
        .Owner()
        .Add<engine::BoxCollider>(Vector3(), Vector3{0.8f, 2, 0.1f});  // its model hasn't come
    EXPECT_EQ(ButtonsOf(between), (Names{"Ocultar", "Muro de 1 m", "Pintar"})) << "a door is in the middle";
    Hang(Product("cuadros", 800, 1000, 50), WallOf(neighbour, 2), {6.95f, 1, 1.5f})
        .Owner()
        .Add<engine::BoxCollider>(Vector3(), Vector3{0.8f, 1, 0.1f});
    WallEntity& behind = WallOf(home.Rectangle(7, 0, 3, 3), 0);
    EXPECT_EQ(ButtonsOf(behind), (Names{"Ocultar", "Muro de 1 m", "Pintar"}))
        << "a picture on its other side";
    for (const auto& [length, canBeDivided] : {std::pair{0.29f, false}, {0.3f, true}}) {
        Location& small = home.Rectangle(0, 20, length, 3);
        EXPECT_EQ(ButtonsOf(WallOf(small, 1)).front(), canBeDivided ? "Dividir" : "Muro de 1 m") << length;
        small.DestroyMe();
    }
}

TEST_F(EntityButtonsTest, TheDeleteKeyRemovesOnlyWhatCanBeRemoved) {
    const auto rooms = [&] { return Home::Scene().GetLocationCount(); };
    user.PressKey("Delete");
    ButtonsOf(WallOf(room, 0));
    user.PressKey("Delete");
    EXPECT_EQ(rooms(), 2) << "neither nothing nor walls";
    ButtonsOf(room);
    UIEvents::Trigger_PopupOpen(PopupType::ALERT, "", "", {});
    user.PressKey("Delete");
    EXPECT_EQ(rooms(), 2) << "nothing behind a popup";
    UIEvents::Trigger_PopupKill(PopupType::ALERT);
    user.PressKey("Delete");
    EXPECT_EQ(rooms(), 1);
    EXPECT_FALSE(user.CanUse("Quitar"));
    home.application.Frames(3);
    JobManager::Instance()->UndoJob();
    home.application.Frames(3);
    EXPECT_EQ(rooms(), 2);
}

TEST_F(EntityButtonsTest, AreReachedWithATap) {
    const auto corners = [&] { return room.GetLocationBehaviour()->GetVerticesCount(); };
    const Vector3 place = camera.Get<engine::Camera>()->WorldToScreen({0, 0, 1.5f});
    user.TapAt({place.x, place.y});
    home.application.Frames(2);
    user.Tap("Dividir");
    EXPECT_EQ(corners(), 6);
    EXPECT_FALSE(user.CanUse("Dividir"));
    home.application.Frames(3);
    EXPECT_TRUE(user.CanUse("Quitar esquina")) << "of the new corner, which is selected";
    JobManager::Instance()->UndoJob();
    EXPECT_EQ(corners(), 5);
}

// Opening a home takes out walls of up to 20 cm.
TEST_F(EntityButtonsTest, DivideOnlyWallsWhoseHalvesStay) {
    LocationController texts([](auto) {});
    texts.ProcessCurrentLocations("id,english\nHINT_35,It is too short\n");
    for (const auto& [length, corners] : {std::pair{0.4f, 4}, {0.41f, 5}}) {
        Location& small = home.Rectangle(0, 20, length, 3);
        Press(WallOf(small, 1), "Dividir");
        EXPECT_EQ(small.GetLocationBehaviour()->GetVerticesCount(), corners) << length;
        EXPECT_EQ(user.Sees("It is too short"), corners == 4) << length;
        home.application.Seconds(5);
        small.DestroyMe();
    }
}

// Its halves would run through the next wall, and the room couldn't be moved any more.
TEST_F(EntityButtonsTest, DivideNoWallWithinTheNextOne) {
    const Location& pointed = home.Build({{0, 0, 20}, {0, 0, 26}, {4, 0, 26}, {0.1f, 0, 22}});
    Press(WallOf(pointed, 3), "Dividir");
    EXPECT_EQ(pointed.GetLocationBehaviour()->GetVerticesCount(), 4);
    EXPECT_TRUE(user.Sees("Las paredes no pueden cruzarse"));
}

TEST_F(EntityButtonsTest, OpenTheMaterialsOfWhatIsSelectedUntilSomethingElseIs) {
    Press(WallOf(room, 0), "Pintar");
    home.application.Seconds(1);
    EXPECT_TRUE(user.Sees("Materiales de pared"));
    EXPECT_EQ(EditionManager::Instance()->m_pickerMode->GetSelectedEntity(), &WallOf(room, 0));
    EditionManager::Instance()->m_pickerMode->Pick(room.Owner());
    home.application.Seconds(1);
    EXPECT_FALSE(user.Sees("Materiales de pared"));
    user.Tap("Cambiar suelo");
    home.application.Seconds(1);
    EXPECT_TRUE(user.Sees("Materiales de suelo"));
}

TEST_F(EntityButtonsTest, StandBesideTheEntityAndInsideTheFreePartOfTheScreen) {
    for (const Vector3 looksFrom : {Vector3{4, 12.5f, 2}, {-20, 12.5f, 2}, {4, 12.5f, 40}, {7, 12.5f, -4}}) {
        camera.Pose().SetPosition(looksFrom);
        for (Entity* entity : std::initializer_list<Entity*>{&room, &WallOf(room, 0), &WallOf(room, 3)}) {
            ButtonsOf(*entity);
            const auto* card = engine::Scene::Find("Actions/Card")->Get<engine::RectTransform>();
            const engine::Rect free = FreeView::OnScreen(), place = card->OnScreen();
            EXPECT_GE(place.Left(), free.Left());
            EXPECT_LE(place.Right(), free.Right());
            EXPECT_GE(place.Bottom(), free.Bottom());
            EXPECT_LE(place.Top(), free.Top());
        }
    }
}

TEST_F(EntityButtonsTest, LeaveTheWallsOfTheirRoomFree) {
    for (const float z : {2.0f, 1.0f, 0.0f, -0.5f, 4.0f}) {
        camera.Pose().SetPosition({4, 12.5f, z});
        ButtonsOf(room);
        const engine::Rect card = EntityPopupSceneButtonsController::Instance()->OnScreen();
        for (const float wall : {0.0f, 4.0f}) {
            const float y = camera.Get<engine::Camera>()->WorldToScreen({2, 0, wall}).y;
            EXPECT_TRUE(y < card.Bottom() || y > card.Top()) << wall << " from " << z;
        }
    }
}

TEST_F(EntityButtonsTest, LeaveTheirWallFree) {
    for (const Vector2 looksAt : {Vector2{4, 2}, {7.5f, 2}, {-3, 2}, {4, 5.5f}, {4, -1.5f}, {2, 6}}) {
        camera.Pose().SetPosition({looksAt.x, 12.5f, looksAt.y});
        for (const auto& wall : room.GetLocationGraph().WallList) {
            ButtonsOf(*wall);
            const engine::Rect card = EntityPopupSceneButtonsController::Instance()->OnScreen();
            for (float part = 0; part <= 1; part += 0.125f) {
                const Vector3 place = camera.Get<engine::Camera>()->WorldToScreen(Vector3::Lerp(
                    wall->m_startVertex->GetPosition(), wall->m_endVertex->GetPosition(), part));
                EXPECT_FALSE(card.Contains({place.x, place.y})) << looksAt.x << ' ' << looksAt.y;
            }
        }
    }
}

class EntityButtonsOnAPhone : public testing::Test {
protected:
    EntityButtonsOnAPhone() {
        phone.device.isHandheld = true;
        phone.display.shape = {{390, 844}, {0, 0, 390, 844}, 1};
        MakeInterface();
        EditionManager::Instance();
        WorldManager::Instance()->CreateSceneHierarchy();
        MakeScenery();
        buttons.ShowEntityPopup(Home::Rectangle(0, 0, 4, 3));
    }

    TestServer server;
    headless::Application phone;
    EntityPopupSceneButtonsController& buttons = *EntityPopupSceneButtonsController::Instance();
};

TEST_F(EntityButtonsOnAPhone, MakeWayForPanels) {
    for (const PanelType open : {PanelType::NONE, PanelType::MATERIAL_FLOOR, PanelType::NONE}) {
        UIEvents::Trigger_PanelShown(PanelContainer::SIDE, open);
        phone.Frames(2);
        EXPECT_EQ(buttons.OnScreen().width > 0, open == PanelType::NONE);
    }
}

TEST_F(EntityButtonsOnAPhone, StandBesideASmallHomeWhileItLiesOnItsSide) {
    for (const Vector2 screen : {Vector2{844, 390}, {640, 360}}) {
        phone.display.shape = {screen, {0, 0, screen.x, screen.y}, 1};
        phone.Frames(2);
        EXPECT_GT(buttons.OnScreen().width, 0);
        EXPECT_LT(buttons.OnScreen().Right(), engine::Camera::Main()->WorldToScreen({0, 0, 0}).x);
    }
}

TEST_F(EntityButtonsTest, StandBelowAHint) {
    LocationController texts([](auto) {});
    texts.ProcessCurrentLocations("id,english\nHINT_00,Drag the wall to move it\n");
    HintPopupController::Instance()->ShowHintPopupLocation("HINT_00");
    home.application.Seconds(0.5);
    for (const float z : {2.0f, 1.0f, 0.5f}) {
        camera.Pose().SetPosition({6, 12.5f, z});
        EXPECT_EQ(ButtonsOf(WallOf(room, 0)), (Names{"Dividir", "Muro de 1 m", "Pintar"})) << z;
    }
}

TEST_F(EntityButtonsTest, SpeakTheLanguageThatIsChosenMeanwhile) {
    EXPECT_EQ(ButtonsOf(WallOf(room, 0)).front(), "Dividir");
    LocationController texts([](auto) {});
    texts.ProcessCurrentLocations("id,english\nACT_01,Divide\n");
    UIEvents::Trigger_ResetUI();
    home.application.Frames(2);
    EXPECT_TRUE(user.CanUse("Divide"));
    EXPECT_FALSE(user.CanUse("Dividir"));
}

using AnyOrderTest = EditsTest;

TEST_F(AnyOrderTest, WhateverButtonsDidIsTakenBackStepByStep) {
    for (const char* kind : {"chair", "table"}) AddProduct(kind, {"objeto"})->type = "constructiveObject";
    const auto& products = DataProvider::Instance().allObjectsData->objects;
    Place(products.end()[-1], {2, 0, 2});
    Place(products.end()[-2], {11, 0, 2});
    const auto entities = [] {
        const SceneHierarchyIterator& scene = Home::Scene();
        std::vector<Entity*> list;
        const auto add = [&](const auto& walk) {
            for (Entity& one : walk) list.push_back(&one);
        };
        add(scene.GetWalls());
        add(scene.GetVertices());
        add(scene.GetAllFloorAssets());
        add(scene.GetAllWallAssets());
        add(scene.GetLocations());
        return list;
    };
    for (const unsigned seed : {1, 2}) {
        std::mt19937 dice(seed);
        std::vector<std::string> records{Record()}, names;
        while (names.size() < JobManager::MAX_JOBS && !entities().empty()) {
            const auto list = entities();
            Entity& entity = *list[dice() % list.size()];
            const auto buttons =
                entity.GetEntityComponent<PopupMenuButtonsEntityComponent>()->GetEntityPopupSceneButtons();
            const EntityPopupButton& button = buttons[dice() % buttons.size()];
            if (!button.CheckVisibility(entity)) continue;
            const size_t edits = JobManager::Instance()->GetUndoActions().size();
            button.ButtonAction(entity);
            if (JobManager::Instance()->GetUndoActions().size() == edits) continue;  // it opens a panel
            names.push_back(button.text + (" " + entity.Owner().name));
            home.application.Frames(2 * JobManager::MAX_JOBS);  // older edits are forgotten one by one
            records.push_back(Record());
        }
        for (size_t i = names.size(); i-- > 0;) {
            Undo();
            ASSERT_EQ(Record(), records[i])
                << "seed " << seed << ", undo " << testing::PrintToString(names) << i;
        }
        for (size_t i = 0; i < names.size(); ++i) {
            Redo();
            ASSERT_EQ(Record(), records[i + 1]) << "seed " << seed << ", redo " << names[i];
        }
        while (!JobManager::Instance()->GetUndoActions().empty()) Undo();
    }
}

}  // namespace
}  // namespace app::test
