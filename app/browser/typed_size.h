// The measures that people type for what is made to measure, in centimetres.
#pragma once

#include <optional>

#include "engine/ui/build.h"

namespace app {

class TypedSize final : public engine::Component {
public:
    struct Limits {
        float least = 0;    // of each side
        float highest = 0;  // what fits under the ceiling
        bool hasDepth = false;
    };
    void Build(const Limits& itsLimits);

    // Length, height and depth; nothing while it can't be made like that.
    engine::Event<const std::optional<engine::Vector3>&> onChange;

    // What stands in the fields, to type it again in another's.
    std::vector<std::string> Typed() const;
    void Type(const std::vector<std::string>& texts);

private:
    void AddField(engine::SceneObject& row, const std::string& name, float highest);
    void MeasuresConfig();

    struct Side {
        engine::Ref<engine::InputField> field;
        float highest;
    };
    Limits limits;
    std::vector<Side> sides;
    engine::Ref<engine::SceneObject> warning;
    engine::Ref<engine::Label> extraInfo;
};

}  // namespace app
