#include "app/browser/crumb_line.h"

#include <fmt/format.h>

#include "app/core/settings/view_settings.h"
#include "engine/ui/build.h"

namespace app {

using namespace engine::build;

engine::Label& AddCrumbLine(engine::SceneObject& place) {
    const bool isPhone = CurrentPlatform() == BuildPlatform::Mobile;
    Piece line = Text(place, "", isPhone ? engine::TextStyle{15, 20, 700} : engine::TextStyle{13, 18, 400});
    if (!isPhone) line.Tint(engine::Theme::Current().secondary);
    auto& label = line.FillWidth().Get<engine::Label>();
    label.SetOverflow(engine::Overflow::Ellipsis);
    return label;
}

void ShowCrumbs(engine::Label& line, const std::vector<std::string>& crumbs) {
    std::string markup;
    for (size_t i = 0; i + 1 < crumbs.size() && CurrentPlatform() != BuildPlatform::Mobile; ++i)
        markup += fmt::format("<link={}><b>{}</b></link> / ", i, engine::Literal(crumbs[i]));
    line.SetMarkup(markup + engine::Literal(crumbs.back()));
}

}  // namespace app
