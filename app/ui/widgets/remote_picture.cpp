#include "app/ui/widgets/remote_picture.h"

#include "app/ui/widgets/spinner.h"

namespace app {

RemotePicture& RemotePicture::Make(const engine::build::Piece& picture) {
    engine::SceneObject& element = picture;
    auto& made = AddSpinner(*element.Parent())
                     .Tint(engine::Theme::Current().mediumAlt)
                     .Pin(engine::Align::Center)
                     .Add<RemotePicture>();
    made.image = picture;
    made.image->SetCatchesPointer(false);
    made.Hide();
    return made;
}

void RemotePicture::Show(Source newSource) {
    Hide();
    source = std::move(newSource);
    Owner().SetActive(true);
    Ask();
}

void RemotePicture::Hide() {
    request.Forget();
    nextAttempt.Stop();
    image->SetSprite(nullptr);
    image->Owner().SetActive(false);
    Owner().SetActive(false);
}

void RemotePicture::Ask() {
    source(request.Ask(*this, [this](const auto& picture) { Take(picture); }));
}

void RemotePicture::Take(const engine::Shared<engine::Sprite>& picture) {
    if (!picture) {
        nextAttempt = StartRoutine(AskAgain());
        return;
    }
    image->SetSprite(picture);
    image->Owner().SetActive(true);
    Owner().SetActive(false);
}

engine::Routine RemotePicture::AskAgain() {
    co_await engine::RealSeconds(PERIOD);
    Ask();
}

}  // namespace app
