// One ordered render in the queue: how far it is and, once it is there, the way to its picture.
#pragma once

#include "app/core/latest_request.h"
#include "app/net/records/render_button_json.h"
#include "app/net/records/render_state.h"
#include "app/render/queue/render_progress.h"
#include "engine/graphics/sprite.h"
#include "engine/time/routine.h"
#include "engine/ui/build.h"

namespace app {

// Asks the render service how far it is until the render has ended, also when answers get lost.
class RenderQueue_UIElement final : public engine::Component {
public:
    using Record = std::shared_ptr<RenderButtonJson>;

    // Below the rows that are there.
    static RenderQueue_UIElement& Make(engine::SceneObject& list, const RenderState& state,
                                       const Record& record);

    const RenderState& State() const { return renderState; }
    const RenderState& Unwanted() const { return unwanted; }
    void UpdateRenderState(const RenderState& state);
    void SetInteractable(bool takesInput);

    void OnFrame() override;

private:
    using Action = void (RenderQueue_UIElement::*)();

    void Build();
    engine::Ref<engine::Button> AddButton(engine::SceneObject& row, const char* icon, const std::string& name,
                                          Action action);
    void CheckPercentage();
    std::string Status() const;
    void SetError();
    void SetFinish();
    void FinishTexts(const std::string& status);
    static engine::Routine UpdateRenderButton(engine::Ref<RenderQueue_UIElement> self);
    void FetchPreview();
    bool IsInSight() const;
    void FetchThumbnail();
    void SetThumbnail(const engine::Shared<engine::Sprite>& picture);  // none: an icon

    void OnPreviewRenderButtonClick();
    void OnDownloadRenderButtonClick();
    void OnErrorButtonClick();
    std::string WhyItFailed() const;
    void TellWhatIsMissing();
    void OnDeleteButtonClick();

    bool HasJob() const { return !renderButton->jobId.empty(); }  // otherwise the order is still on its way
    bool IsPanorama() const { return renderButton->renderImageType == RenderImageType::image360; }

    RenderState renderState;
    RenderState unwanted;  // as it was when people were asked whether it should go
    Record renderButton;
    std::optional<RenderProgress> progress;
    bool isTaken = false;  // the service has the home, too, and makes the picture in its turn
    bool isAsking = false;
    bool needsThumbnail = false;              // asked for once it is in sight
    float waited = 0;                         // seconds since the service last answered
    engine::Shared<engine::Texture> preview;  // rough, while the render goes on

    LatestRequest thumbnail;
    engine::Ref<engine::Button> m_thumbnailButton, m_downloadButton, m_errorButton, m_notesButton,
        m_deleteButton;
    engine::Ref<engine::Image> m_thumbnail, m_progressBar;
    engine::Ref<engine::Icon> placeholder;
    engine::Ref<engine::Label> m_timer;
};

}  // namespace app
