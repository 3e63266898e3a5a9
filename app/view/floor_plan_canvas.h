// The picture of a floor plan that people build their home over. Only the view from above shows it.
#pragma once

#include <optional>

#include "engine/graphics/sprite.h"
#include "engine/math/shapes.h"
#include "engine/object/singleton.h"

namespace engine {
class SpriteRenderer;
}

namespace app {

class FloorPlanCanvas final : public engine::Singleton<FloorPlanCanvas> {
public:
    // Until it has its scale, a new picture lies over the whole home; then on the floors, which shine
    // through.
    void Import(engine::Shared<engine::Texture> picture);
    bool HasPicture() const { return shown.has_value(); }
    void Turn();  // by a quarter, clockwise
    // What the picture shows as so many metres is in truth `factor` times as long.
    void Scale(float factor);
    float GetScale() const { return shown ? shown->scale : 0; }
    void GoBack();  // to the last one that had its scale, if any
    void Clear();
    void ClearPlane();  // if there is any; then its switch goes too

    bool IsVisible() const;
    void SetVisible(bool isVisible);
    void SetSolid(bool isSolid);  // or the floors shine through
    engine::Bounds GetBounds() const;

    void OnCreated() override;

private:
    struct Plan {
        engine::Shared<engine::Sprite> picture;
        engine::Vector3 place;
        float scale = 0.01f;  // metres for a unit of the picture
        float turn = 0;       // degrees
    };
    void Lay();

    std::optional<Plan> shown, scaled;
    engine::Ref<engine::SpriteRenderer> canvas;
};

}  // namespace app
