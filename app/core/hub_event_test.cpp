/*
 * Raises popup events through their triggers and records what a listener receives: the same
 * options object, fallbacks for missing options, and the value of an argument that was left out.
 */
#include <gmock/gmock.h>

#include "app/render/render_events.h"
#include "app/ui/events/popup_events.h"
#include "engine/graphics/texture.h"

namespace app {
namespace {

struct Listener {
    std::vector<std::string> heard;
    const void* options = nullptr;

    void Open(PopupType, const std::string& title, const std::string&, const Options& extraOptions) {
        heard.push_back(title + OptionAt<std::string>(extraOptions, 1, "none"));
        options = &extraOptions;
    }
    void Show(const engine::Shared<engine::Texture>&, const std::string& name, bool rescale) {
        heard.push_back(name + (rescale ? " rescaled" : ""));
    }
};

TEST(HubEventTest, HandsOnWhatItIsGiven) {
    Listener listener;
    UIEvents::OnPopupOpen.Add(&listener, &Listener::Open);
    UIEvents::OnPopupImageSetImage.Add(&listener, &Listener::Show);

    const Options options{"OK", std::string("!"), 3};
    UIEvents::Trigger_PopupOpen(PopupType::LOGIN, "Acceder", "", options);
    // This has to be compared before the next trigger, whose options are a temporary that leaves
    // the stored pointer dangling.
    EXPECT_EQ(listener.options, &options);  // shared, not copied
    // There is no option at index 1 here, so OptionAt returns "none".
    UIEvents::Trigger_PopupOpen(PopupType::ALERT, "Aviso ", "", {"OK"});
    // The third argument is left out, and the listener hears rescale as true.
    UIEvents::Trigger_PopupImageSetImage(nullptr, "Salón");
    EXPECT_THAT(listener.heard, testing::ElementsAre("Acceder!", "Aviso none", "Salón rescaled"));

    // The events outlive this local listener, so it has to leave them first.
    UIEvents::OnPopupOpen.Remove(&listener, &Listener::Open);
    UIEvents::OnPopupImageSetImage.Remove(&listener, &Listener::Show);
}

}  // namespace
}  // namespace app
