// A line with drafting ticks at its ends and its length on it. It is as thick on the screen at every zoom.
#pragma once

#include "app/home/plan/measure_label.h"
#include "engine/graphics/line_renderer.h"

namespace app {

class MeasuringLine final : public engine::Component {
public:
    // In the plan it lies above everything; in the view around the home it is where it measures.
    enum class View { Plan, Around };
    static MeasuringLine& Make(engine::SceneObject& parent, View view);  // hidden

    // Away from what is measured. Also shows it. Without a number of its own it tells how far the points are
    // apart.
    void Measure(engine::Vector3 from, engine::Vector3 to);
    void Measure(engine::Vector3 from, engine::Vector3 to, float metres);
    // Its label leaves what is to be gripped there in sight.
    void MakeWayFor(const engine::SceneObject* newHandle) { handle = newHandle; }
    void Hide() { Owner().SetActive(false); }
    bool IsShown() const { return Owner().IsActiveSelf(); }
    const std::string& Text() const { return label->Text(); }

    void OnAfterFrame() override {
        KeepSize();
        PlaceLabel();
    }

private:
    void KeepSize();
    void PlaceLabel();
    float BeyondScreen(engine::Vector3 place, engine::Vector2 way) const;
    engine::Vector3 IntoScreen(engine::Vector3 place) const;

    View view = View::Plan;
    float length = 0;
    float scale = 0;  // metres in an interface unit, when it was last sized
    engine::Ref<engine::LineRenderer> line, ticks[2];
    engine::Ref<MeasureLabel> label;
    engine::Ref<const engine::SceneObject> handle;
};

// As many of them as are needed at the moment.
class MeasuringLines {
public:
    explicit MeasuringLines(MeasuringLine::View view) : view(view) {}

    MeasuringLine& Next(engine::SceneObject& parent);  // after BeginAgain() the first one
    void BeginAgain() { used = 0; }
    void HideRest();  // those that haven't been asked for since
    void Hide();

    const std::vector<engine::Ref<MeasuringLine>>& All() const { return lines; }

private:
    MeasuringLine::View view;
    std::vector<engine::Ref<MeasuringLine>> lines;
    size_t used = 0;
};

}  // namespace app
