// An object graph as its stream holds it, before anything is known about the classes in it.
#pragma once

#include <cstdint>
#include <deque>
#include <span>
#include <string>
#include <string_view>
#include <unordered_map>
#include <variant>
#include <vector>

namespace engine {

// The numbers that the format gives its records and types.
enum class GraphRecord : uint8_t {
    Header = 0,
    ClassWithId = 1,
    SystemClass = 2,
    Class = 3,
    SystemClassWithTypes = 4,
    ClassWithTypes = 5,
    Text = 6,
    Array = 7,
    TypedPrimitive = 8,
    Reference = 9,
    Null = 10,
    End = 11,
    Library = 12,
    Nulls256 = 13,
    Nulls = 14,
    PrimitiveArray = 15,
    ObjectArray = 16,
    TextArray = 17,
};
enum class GraphType : uint8_t {
    Primitive = 0,
    Text = 1,
    Object = 2,
    SystemClass = 3,
    Class = 4,
    ObjectArray = 5,
    TextArray = 6,
    PrimitiveArray = 7,
};
enum class GraphPrimitive : uint8_t {
    Bool = 1,
    Byte = 2,
    Char = 3,
    Decimal = 5,
    Double = 6,
    Short = 7,
    Int = 8,
    Long = 9,
    SignedByte = 10,
    Float = 11,
    TimeSpan = 12,
    DateTime = 13,
    UnsignedShort = 14,
    UnsignedInt = 15,
    UnsignedLong = 16,
};

struct GraphObject;
struct GraphReference {
    int32_t id;
};
// Nothing, a number, a text, or an object by its id or in place.
using GraphValue =
    std::variant<std::monostate, int64_t, double, std::string_view, GraphReference, const GraphObject*>;

struct GraphMember {
    std::string_view name;
    GraphType type = GraphType::Object;
    GraphPrimitive primitive{};
};
struct GraphClass {
    std::string_view name;
    std::vector<GraphMember> members;
};
struct GraphObject {
    const GraphClass* type = nullptr;  // none for an array
    std::vector<GraphValue> values;    // of the members or the items

    GraphValue Member(std::string_view name) const;
};

// Reads any stream without following what it says about lengths further than its bytes go. Texts point into
// it.
class GraphStream {
public:
    explicit GraphStream(std::span<const uint8_t> bytes);

    const std::string& Error() const { return error; }
    GraphValue Root() const { return Resolve(GraphReference{rootId}); }
    // What a reference leads to; any other value itself.
    GraphValue Resolve(const GraphValue& value) const;

private:
    GraphValue ReadValue(int depth);
    GraphValue ReadObject(GraphRecord kind, int depth);
    const GraphClass* ReadClass(GraphRecord kind);
    void ReadTypeDetails(GraphMember& member);
    GraphValue ReadArray(GraphRecord kind, int depth);
    void ReadItems(std::vector<GraphValue>& items, const GraphMember& item, uint64_t count, int depth);
    GraphValue ReadPrimitive(GraphPrimitive type);
    std::string_view ReadText();
    std::string_view ReadBytes(uint64_t count);
    template <class Number>
    Number Read();
    template <class Enumeration>
    Enumeration ReadKind() {
        return static_cast<Enumeration>(Read<uint8_t>());
    }
    bool NextIs(GraphRecord kind) const;
    GraphValue Keep(int32_t id, const GraphValue& value);
    void Fail(const char* reason);

    std::string_view rest;
    std::string error;
    size_t nullsLeft;  // more than any sensible stream abbreviates
    int32_t rootId = 0;
    std::deque<GraphClass> classes;
    std::deque<GraphObject> objects;
    std::unordered_map<int32_t, const GraphClass*> classById;
    std::unordered_map<int32_t, GraphValue> valueById;
};

}  // namespace engine
