// View, light, sky and lens of the demo home: a bar at its foot, with a card for each.
#include "app/browser/light/component_hdr.h"
#include "app/browser/light/dir_light_toggle.h"
#include "app/browser/light/radial_dir_light_slider.h"
#include "app/catalogue/data_provider.h"
#include "app/catalogue/records/hdri_material_json.h"
#include "app/view/cameras/fov_buttons.h"
#include "app/view/cameras/orbit_camera_controller.h"
#include "app/view/cameras/pan_camera_controller.h"
#include "app/view/cameras/scene_camera_manager.h"
#include "app/view/light/directional_light_controller.h"
#include "engine/input/input.h"
#include "web/showroom/showroom.h"

namespace showroom {

using namespace engine::build;
using app::LightMode;
using app::SceneCameraManager;
using engine::Align;
using engine::Theme;

namespace {

// Between plan and orbit view, with the keys 2 and 3 too.
class ViewChoice : public engine::Component {
public:
    // `MakeHomeControls` fills these in, and all three must be set before `OnStart` uses them.
    engine::Ref<engine::Toggle> plan, orbit, lens;

    void OnStart() override {
        plan->SetOn(true);
        // Listening to `orbit` alone is enough: the two toggles share a group, so choosing the
        // plan switches `orbit` off and calls `Show(false)`.
        orbit->onChange.Add(this, &ViewChoice::Show);
        lens->Owner().SetActive(false);
    }
    void OnFrame() override {
        if (engine::Input::WasPressed("Digit2")) plan->SetOn(true);
        if (engine::Input::WasPressed("Digit3")) orbit->SetOn(true);
    }

private:
    void Show(bool isOrbit) {
        SceneCameraManager& cameras = *SceneCameraManager::mainCamera->Get<SceneCameraManager>();
        if (isOrbit) {
            cameras.SetMode(cameras.orbitController.get(), false, true);
        } else {
            cameras.SetMode(cameras.panController.get(), false, true);
        }
        // Closes the lens card before its toggle is hidden. Otherwise a card left open would stay
        // there with no button to close it.
        lens->SetOn(false);
        lens->Owner().SetActive(isOrbit);  // the plan has none
    }
};

// The built-in sky and those of the catalogue, once they are known.
class SkyList : public engine::Component {
public:
    // Runs whenever the list is enabled, so it tries again later if the catalogue was still empty.
    // Once the list has children it is left alone, or each opening would add the skies again.
    void OnEnabled() override {
        const auto& skies = app::DataProvider::Instance().currentHdriMaterialsData->materialsInfo;
        if (skies.empty() || !Owner().Children().empty()) return;
        // The built-in sky has no record in the catalogue. It gets one made by hand, with the
        // default id and a plain colour as its picture, so that it can be shown by the same kind
        // of toggle as the rest.
        auto plain = std::make_shared<app::HdriMaterialJson>();
        plain->_id = app::DirectionalLightController::defaultHdrId;
        plain->m_thumbnail = engine::Shared<engine::Sprite>::Make(
            engine::Texture::FromColor(*engine::Color::FromHex("#A9CDEB")));
        app::HDRToggle::Make(Owner()).PopulateDefault(plain);
        for (const auto& sky : skies) app::HDRToggle::Make(Owner()).Populate(sky);
    }
};

// A toggle in the bar, and the card that it opens above it.
struct Drawer {
    // Needs a `ToggleGroup` on the bar already, which it looks up for the new toggle. The drawer
    // itself is only a pair of handles and may go once the scene objects are made.
    Drawer(Piece cards, Piece bar, const char* icon, const char* name)
        : toggle(EmptyToggle(bar, Theme::Current().Quiet(), name).Size(44, 44).Called(name)),
          card(Column(cards, name).FillWidth().MaxWidth(384).Padding(16).Gap(12)) {
        Symbol(toggle, icon).Pin(Align::Center);
        card.Box(Theme::Current().white, Theme::Floating()).Align(Align::Center);
        Text(card, name, engine::type::Strong).FillWidth();
        // As the toggle's mark, the card shows while the toggle is on. The cast reaches the scene
        // object behind the handle, since `&card` alone would be the address of a member of this
        // short-lived struct.
        toggle.Get<engine::Toggle>()
            .SetMark(&static_cast<engine::SceneObject&>(card))
            .SetGroup(&bar.Get<engine::ToggleGroup>());
    }
    Piece toggle, card;
};

Piece AddView(Piece& views, const char* name) {
    Piece view = EmptyToggle(views, Theme::Current().Quiet(), name).Size(48, 44);
    Text(view, name, engine::type::Strong).Pin(Align::Center);
    // Joins the group of the views and not that of the bar, so that changing the view doesn't
    // close an open card.
    view.Get<engine::Toggle>().SetGroup(&views.Get<engine::ToggleGroup>());
    return view;
}

}  // namespace

void MakeHomeControls() {
    Piece foot = Column(engine::Canvas::Make("Controls")).FillWidth().Pin(Align::Bottom).Padding(12).Gap(8);
    foot.Align(Align::Center);
    Piece cards = Column(foot, "Cards").FillWidth().Align(Align::Center);
    Piece bar = Row(foot, "Bar").Padding(6).Gap(4).Box(Theme::Current().white, Theme::Floating());
    // Lets a second press close the open card, so that no card need be open. The group of the
    // views isn't given this, as one view is always in use.
    bar.Add<engine::ToggleGroup>().allowsNone = true;
    Piece views = Row(bar, "Views").Gap(4);
    views.Add<engine::ToggleGroup>();
    auto& choice = views.Add<ViewChoice>();
    choice.plan = AddView(views, "2D");
    choice.orbit = AddView(views, "3D");

    // The order here is the order of the buttons in the bar.
    const Drawer light(cards, bar, "sun-horizon", "Momento del día"),
        sun(cards, bar, "sun", "Posición del sol"), sky(cards, bar, "cloud", "Cielo"),
        lens(cards, bar, "aperture", "Campo de visión");
    Piece presets = Row(light.card).FillWidth().Gap(6);
    for (const LightMode mode :
         {LightMode::dawn, LightMode::sunny, LightMode::cloudy, LightMode::sunset, LightMode::night})
        app::DirLightToggle::Make(presets, mode);
    Piece dials = Row(sun.card).FillWidth().Gap(12);
    app::RadialDirLightSlider::Make(dials, app::DirLightRotationType::Horizontal);
    app::RadialDirLightSlider::Make(dials, app::DirLightRotationType::Vertical);
    Piece skies(app::HDRView::Make(sky.card).Owner());
    // The list goes on the object that `HDRView` names as parent, because `SkyList` puts its
    // toggles below its own owner.
    skies.Height(230).Get<app::HDRView>().parentTransform->Add<SkyList>();
    app::FovButtons::Make(lens.card);

    // Set last, since the lens toggle exists only once its drawer has been made.
    choice.lens = lens.toggle;
}

}  // namespace showroom
