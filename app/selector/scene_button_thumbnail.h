// The grid of projects.
#pragma once

#include "app/selector/button_thumbnail.h"

namespace app {

class SceneButtonThumbnail final : public ButtonThumbnail {
public:
    static SceneButtonThumbnail& Build(engine::SceneObject& place);

    engine::Promise<> Load(ProjectList list) override;

private:
    void InitializeData(const SceneRecords& newProjects);
    void Fill(ThumbnailTile& tile, size_t index) override;
    // Has to match the two date icons that SceneButton::Build passes to AddCaption.
    size_t DateCount() const override { return 2; }

    // Fill looks records up here by index, so it changes together with the entries.
    SceneRecords projects;
};

}  // namespace app
