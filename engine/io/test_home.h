// Records for the tests: a small home with everything that records can hold.
#pragma once

#include "engine/io/record.h"
#include "engine/io/record_description.h"

namespace engine::test {

enum class Finish { Plain, Carved };
constexpr const char* RecordName(Finish) {
    return "Home.Finish";
}

struct Data {
    virtual ~Data() = default;
    OptionalText id;
    ZELMORA_RECORD(Data, id)
};

struct Sun {
    float height = 45;
    float turn = 0;
    ZELMORA_RECORD(Sun, height, turn)
};

struct Corner : Data {
    Vector3 position;
    ZELMORA_DERIVED_RECORD(Corner, Data, position)
};

struct Item : Data {
    Quaternion rotation;
    ZELMORA_DERIVED_RECORD(Item, Data, rotation)
};

struct Lamp : Item {
    int32_t kelvin = 2700;
    int64_t hours = 0;
    ZELMORA_DERIVED_RECORD(Lamp, Item, kelvin, hours)
};

class Wall : public Data {
public:
    std::shared_ptr<Corner> start, end;
    // Three materials from the start, so a reader that ignores a null can be told from one that
    // empties the array.
    Array<OptionalText> materials = Array<OptionalText>(3);
    std::vector<std::shared_ptr<Item>> items;
    std::optional<std::vector<OptionalText>> notes;
    Finish finish = Finish::Carved;
    float height = 2.5;
    bool hidden = false;

    void Hide(OptionalText reason) { hiddenFor = std::move(reason); }
    const OptionalText& HiddenFor() const { return hiddenFor; }
    // Not stored but worked out from the corners, with 0 while either end is missing. For the
    // first wall of MakeHome, from (0, 0, 0) to (3, 0, 4), it is 5.
    float Length() const { return start && end ? Vector3::Distance(start->position, end->position) : 0; }

private:
    OptionalText hiddenFor;

    // Spelled out because a wall has more than plain members: hiddenFor goes into the graph alone,
    // so WriteJson leaves it out, and Length is a computed property that comes last in the text.
    ZELMORA_DESCRIBE(Wall, "Home.Wall") {
        fields.Extends<Data>();
        ZELMORA_FIELDS(start, end, materials, items, notes, finish, height, hidden)
        fields.AddToGraph("_hiddenFor", &Wall::hiddenFor);
        fields.AddProperty("Length", &Wall::Length);
    }
};

struct Home : Data {
    std::vector<std::shared_ptr<Wall>> walls;
    std::vector<Vector3> trees;
    std::vector<float> heights;
    Sun sun;
    ZELMORA_DERIVED_RECORD(Home, Data, walls, trees, heights, sun)
};

// Two walls that meet: one corner is shared.
inline std::shared_ptr<Home> MakeHome() {
    const auto corner = [](const char* id, Vector3 position) {
        auto made = std::make_shared<Corner>();
        made->id = id;
        made->position = position;
        return made;
    };
    auto home = std::make_shared<Home>();
    home->trees = {{1, 2, 3}, {4, 5, 6}};
    home->heights = {0.1f, 3};
    home->sun.turn = 90;
    auto first = std::make_shared<Wall>(), second = std::make_shared<Wall>();
    first->start = corner("a", {0, 0, 0});
    // Both walls own the very same Corner, so moving it through one moves it for the other, while
    // WriteJson writes it out under each.
    first->end = second->start = corner("b", {3, 0, 4});
    second->end = corner("c", {3, 0, 0});
    // Absent and empty are different: the second material is written as null, the third as an
    // empty text.
    first->materials = {"oak", {}, ""};
    first->finish = Finish::Plain;
    first->notes = std::vector<OptionalText>{"by the door"};
    first->Hide("paint");
    auto lamp = std::make_shared<Lamp>();
    lamp->rotation = Quaternion{0, 1, 0, 0};
    // Needs more than 32 bits, so a reader or writer that narrows hours is found out; 1LL keeps
    // the shift itself from overflowing an int.
    lamp->hours = 1LL << 40;
    first->items = {lamp, nullptr, std::make_shared<Item>()};
    second->hidden = true;
    home->walls = {first, second};
    return home;
}

}  // namespace engine::test
