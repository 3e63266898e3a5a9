// Lengths and areas written into the plan: as big on the screen at every zoom, and always in view. They give
// way to one another: what finds no free place is left out until people come nearer.
#pragma once

#include <span>
#include <vector>

#include "app/home/plan/measure_label.h"
#include "engine/graphics/camera.h"
#include "engine/graphics/line_renderer.h"
#include "engine/math/shapes.h"
#include "engine/object/singleton.h"

namespace app {

// Says it while its object is active.
class PlanSign final : public engine::Component {
public:
    // Of what lies between two points, written beside it: best where `aside` points to.
    void SetLength(engine::Vector3 from, engine::Vector3 to, engine::Vector3 aside, float metres);
    void SetArea(engine::Vector3 place, float squareMetres);
    // In the middle of a room's corners, or near it when a wall runs there. Holes are the rooms inside it.
    static engine::Vector3 PlaceOfArea(std::span<const engine::Vector3> corners,
                                       const std::vector<std::vector<engine::Vector3>>& holes = {});
    void SetInHand(bool isSelected);  // then it goes before others
    const std::string& Text() const { return text; }

    void OnCreated() override;
    void OnEnabled() override;
    void OnDisabled() override;

private:
    friend class PlanSigns;
    engine::LineRenderer& MakeLine();
    void Write();
    bool SaysTheSameAs(const PlanSign& other) const;  // of walls back to back
    bool IsOfStub() const;                            // between corners that nearly meet
    void Show(engine::Vector3 offset, float share, float metresPerUnit);
    void Hide() const;

    std::string text;
    engine::Vector3 from, to, aside;
    float number = 0;  // metres, or square ones
    bool isArea = false, isInHand = false;
    engine::Ref<engine::LineRenderer> line, ticks[2];
    engine::Ref<MeasureLabel> label;
};

class PlanSigns final : public engine::Singleton<PlanSigns> {
public:
    void Add(PlanSign& sign);
    void Remove(const PlanSign& sign);
    void Rearrange() { isArranged = false; }  // one of them says something else
    void MakeWayFor(const engine::Rect& newButtons) { buttons = newButtons; }  // beside what is selected

    void OnCreated() override;
    void OnAfterFrame() override;

private:
    struct View {
        engine::Vector3 camera;
        float size = 0;
        engine::Rect free;  // of bars and panels
        engine::Rect buttons, hint;
        bool operator==(const View&) const = default;
    };
    void Arrange(const engine::Camera& camera);
    bool FindPlace(PlanSign& sign, const engine::Camera& camera);
    bool IsFree(engine::Vector2 middle, engine::Vector2 half) const;

    std::vector<PlanSign*> signs;
    std::vector<engine::Rect> taken;  // on the screen
    engine::Rect buttons;
    View view;
    bool isArranged = false;
};

}  // namespace app
