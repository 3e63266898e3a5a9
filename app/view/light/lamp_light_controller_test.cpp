#include "app/view/light/lamp_light_controller.h"

#include <gtest/gtest.h>

#include "app/catalogue/records/material_json.h"
#include "app/catalogue/records/object_json.h"
#include "app/editing/dragging/object_transform_controller.h"
#include "app/home/current_project.h"
#include "app/home/objects/light_controller.h"
#include "app/home/objects/object_3d_entity.h"
#include "app/home/records/object_data.h"
#include "app/home/render_nodes/render_view.h"
#include "app/view/light/light_events.h"
#include "app/view/scenery.h"
#include "app/view/test_view.h"
#include "engine/graphics/light.h"
#include "engine/graphics/mesh_renderer.h"

namespace app {

class Lamp : public testing::Test, public TestView {
protected:
    engine::Shared<engine::Material> glass = engine::Shared<engine::Material>::Make();

    // A model with one bulb, of a catalogue material that has this kind.
    LightController& Place(const char* kind, const LightData* stored = nullptr) {
        auto record = std::make_shared<MaterialJson>();
        record->_id = glass->name = "glass";
        record->filters.subType = {kind};
        auto product = std::make_shared<ObjectJson>();
        product->low.materialJson = {record};
        auto& lamp = engine::Scene::Make<Object3dEntity>("Lamp");
        lamp.m_objectJson = product;
        auto& model = engine::Scene::Create("Model", &lamp.Owner());
        model.Add<engine::MeshRenderer>(engine::Mesh::Box({1, 1, 1}), glass);
        ObjectEntity::InstanceLights.Raise(model, {0, 1, 0}, stored);
        return *lamp.Owner().GetBelow<LightController>();
    }
    static engine::Material& Bulb(const LightController& lamp) {
        return *lamp.Owner().GetAbove<engine::MeshRenderer>()->SharedMaterial();
    }
    static engine::Light& LightOf(const LightController& lamp) { return *lamp.Get<engine::Light>(); }
};

TEST_F(Lamp, ShinesNeutralAtFirst) {
    const LightController& lamp = Place("emisor");
    EXPECT_EQ(lamp.Pose().LocalPosition(), (engine::Vector3{0, 1, 0}));
    EXPECT_TRUE(LightOf(lamp).IsEnabled());
    EXPECT_EQ(lamp.Owner().GetAbove<engine::MeshRenderer>()->CastsShadows(),
              engine::ShadowCasting::OfSunOnly);
    EXPECT_EQ(LightOf(lamp).Kelvin(), 4000);
    EXPECT_EQ(lamp.CurrentTemp, LightTemp::Neutral);
    EXPECT_EQ(lamp.CurrentIntensity, 1);
}

TEST_F(Lamp, FollowsTheOptionsOfTheSelectedOne) {
    LightController &lamp = Place("emisor"), &other = Place("emisor");
    SceneEvents::Trigger_SetLampTemp(LightTemp::Warm, true);  // none is selected yet
    EXPECT_EQ(lamp.CurrentTemp, LightTemp::Neutral);

    SceneEvents::Trigger_SetLampLight(lamp);
    SceneEvents::Trigger_SetLampIntensity(2);
    SceneEvents::Trigger_SetLampTemp(LightTemp::Warm, true);
    EXPECT_EQ(LightOf(lamp).Kelvin(), 3000);
    EXPECT_EQ(lamp.CurrentIntensity, 2);
    EXPECT_FLOAT_EQ(Bulb(lamp).GetColor("_EmissionColor").r, 1.5f * Bulb(lamp).GetColor().r);
    EXPECT_EQ(other.CurrentTemp, LightTemp::Neutral);
    EXPECT_NE(Bulb(other).GetColor(), Bulb(lamp).GetColor()) << "lamps of one model share no bulb";

    SceneEvents::Trigger_SetLampTemp(LightTemp::Cold, false);
    EXPECT_FALSE(LightOf(lamp).IsEnabled());
    EXPECT_EQ(LightOf(lamp).Kelvin(), 3000);
    EXPECT_EQ(Bulb(lamp).GetColor(), engine::Color::White());
    EXPECT_FALSE(Bulb(lamp).HasKeyword("_EMISSION"));
    const auto rendered = lamp.GetRenderLightData();
    EXPECT_EQ(rendered->status, "off");
    EXPECT_EQ(rendered->color, "cold");
}

TEST_F(Lamp, OffersItsOptionsAsSoonAsItsLightIsThere) {
    const LightData stored{
        .type = 2, .range = 8, .lightTemp = 0, .mode = 1, .intensity = 1, .turnStatus = true};
    const auto& shown = Scenery::Instance().lampLightController->CurrentLightController;
    auto& lamp = *Place("emisor", &stored).Owner().GetAbove<ObjectEntity>();
    EXPECT_FALSE(shown) << "it would change another object's options";

    ObjectTransformController::Instance()->selectedAsset = lamp;
    engine::SceneObject& model = engine::Scene::Create("Another version", &lamp.Owner());
    ObjectEntity::InstanceLights.Raise(model, {}, &stored);
    EXPECT_TRUE(shown == model.GetBelow<LightController>());

    CurrentProject::Instance().projectHasChanges = false;
    SceneEvents::Trigger_SetLampTemp(LightTemp::Cold, true);
    EXPECT_TRUE(CurrentProject::Instance().projectHasChanges) << "it is stored with the project";
    CurrentProject::Instance().projectHasChanges = false;
    SceneEvents::Trigger_SetLampIntensity(2);
    EXPECT_TRUE(CurrentProject::Instance().projectHasChanges) << "so is its brightness";
}

TEST_F(Lamp, WithoutGlowingPartsOnlyRemembersItsWarmth) {
    LightController& lamp = Place("vidrio");
    const float kelvin = LightOf(lamp).Kelvin();
    EXPECT_EQ(kelvin, 4000);
    lamp.SetColorTemperature(LightTemp::Cold, true);
    EXPECT_EQ(LightOf(lamp).Kelvin(), kelvin);
    EXPECT_EQ(lamp.GetLightData().lightTemp, static_cast<int32_t>(LightTemp::Cold));
}

TEST_F(Lamp, ComesBackAsItWasStored) {
    const LightData stored{
        .type = 3, .range = 5, .lightTemp = 2, .mode = 2, .intensity = 3, .turnStatus = false};
    const LightController& lamp = Place("emisor", &stored);
    EXPECT_FALSE(LightOf(lamp).IsEnabled());
    EXPECT_EQ(Bulb(lamp).GetColor(), engine::Color::White());
    const LightData again = lamp.GetLightData();
    EXPECT_EQ(again.type, stored.type);
    EXPECT_EQ(again.mode, stored.mode);
    EXPECT_EQ(again.range, stored.range);
    EXPECT_EQ(again.lightTemp, stored.lightTemp);
    EXPECT_EQ(again.intensity, stored.intensity);
    EXPECT_EQ(again.turnStatus, stored.turnStatus);
}

}  // namespace app
