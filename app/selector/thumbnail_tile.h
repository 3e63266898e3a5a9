// A tile of the selector's grids: a picture that opens what it shows, with its name, its dates and a bin.
#pragma once

#include <ctime>

#include "app/catalogue/assets/thumbnail.h"
#include "engine/ui/build.h"

namespace app {

// Scrolling gives it one thing after another; what was asked for an earlier one is then dropped.
class ThumbnailTile : public engine::Component {
public:
    static constexpr engine::Vector2 PICTURE{325, 190};  // the shape that thumbnails have
    static constexpr float TAP_DISTANCE = 8;             // a finger that moves further doesn't open it

    // Below the picture: up to two lines of name, and the dates.
    static constexpr float CaptionHeight(size_t dateCount) {
        return 52 + engine::type::Small.lineHeight * static_cast<float>(dateCount);
    }

    void OnCreated() override;

protected:
    using Piece = engine::build::Piece;

    // While there is no picture, its place shows the icon. The mark stands on some of them.
    void AddPicture(const char* icon, const char* markIcon, const std::string& markText);
    // With a line for each date and its icon, which may be empty. Gives the line for buttons.
    Piece AddCaption(const std::vector<const char*>& dateIcons);
    void AddBin(Piece line);

    // Empty dates don't show.
    void Describe(const std::string& name, const std::vector<std::string>& dateTexts);
    ThumbnailReady AwaitThumbnail();  // shows the icon until it has arrived
    static std::string DateOf(std::time_t time);

    virtual void Open() = 0;
    virtual void Delete() = 0;

    engine::Ref<engine::Button> deleteButton;
    engine::Ref<engine::SceneObject> mark;

private:
    void ShowThumbnail(const Thumbnail& picture);

    LatestRequest thumbnail;
    engine::Ref<engine::Button> m_button;
    engine::Ref<engine::Image> m_image;
    engine::Ref<engine::SceneObject> placeholder;
    engine::Ref<engine::Label> m_name;
    std::vector<engine::Ref<engine::Label>> dates;
};

}  // namespace app
