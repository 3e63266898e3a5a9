// What readers and writers know about records at run time. Classes describe themselves with record.h.
#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <nlohmann/json_fwd.hpp>
#include <optional>
#include <string>
#include <string_view>
#include <type_traits>
#include <typeinfo>
#include <vector>

#include "engine/io/optional_text.h"
#include "engine/io/ordered_map.h"
#include "engine/math/quaternion.h"
#include "engine/math/vector.h"

namespace engine {

class RecordClass;
template <class T>
class Fields;
template <class T>
struct Array;

// Numbers come first.
enum class ValueKind {
    Bool,
    Int,
    Long,
    Float,
    Double,
    Enum,
    Text,
    Json,
    Record,
    Reference,
    Optional,
    List,
    Map
};

struct RecordPointer {
    const RecordClass* type = nullptr;
    void* record = nullptr;  // null when there is none
    bool isShared = true;    // others may refer to it, too
};

// How to handle a value whose C++ type isn't known.
struct ValueType {
    ValueKind kind;
    size_t size;                 // in bytes
    const char* name = nullptr;  // of an enumeration in object graphs
    // The class of a record, or the one that a reference is declared to lead to.
    const RecordClass& (*record)() = nullptr;

    // Lists, maps and optional values, which count as lists of at most one.
    const ValueType* element = nullptr;
    bool isArray = false;  // in object graphs
    size_t (*count)(const void* list) = nullptr;
    void (*resize)(void* list, size_t count) = nullptr;
    void* (*item)(void* list, size_t index) = nullptr;
    std::string* (*key)(void* map, size_t index) = nullptr;

    // References.
    RecordPointer (*target)(const void* reference) = nullptr;
    void (*refer)(void* reference, const std::shared_ptr<void>& owner, void* record) = nullptr;
};

template <class T>
const ValueType& TypeOf();

enum class FieldUse { Everywhere, Graph, Property };

struct RecordField {
    std::string_view name;
    const ValueType* type;
    size_t offset;  // from the start of the record
    FieldUse use;
    // Hands over a value that is computed rather than stored; otherwise empty.
    using Use = std::function<void(const void* value)>;
    std::function<void(const void* record, const Use& use)> compute = {};

    void* In(void* record) const { return static_cast<char*>(record) + offset; }
    const void* In(const void* record) const { return static_cast<const char*>(record) + offset; }
};

class RecordClass {
public:
    template <class T>
    static const RecordClass& Of();
    // The class of that name which is `declared` or derived from it, or null.
    static const RecordClass* Find(std::string_view name, const RecordClass& declared);
    static const RecordClass* Find(const std::type_info& type);

    const char* Name() const { return name; }
    // Own fields first, then those of the bases; then the properties in the same order.
    const std::vector<RecordField>& AllFields() const { return fields; }

    // Null for classes that can't be made without arguments.
    std::shared_ptr<void> New() const { return make ? make() : nullptr; }
    size_t Size() const { return size; }
    bool IsA(const RecordClass& other) const { return this == &other || (base && base->IsA(other)); }
    // The part of a record of this class that is one of its bases, or the record itself.
    void* Cast(void* record, const RecordClass& wanted) const {
        return this == &wanted ? record : base->Cast(static_cast<char*>(record) + baseOffset, wanted);
    }
    // The class to read a JSON object as where this class is declared; null for none.
    const RecordClass* ChooseFor(const nlohmann::ordered_json& object) const {
        return choose ? choose(object) : this;
    }

private:
    template <class T>
    friend class Fields;
    template <class T>
    friend struct RecordRegistration;

    void Add(RecordField field) { fields.push_back(std::move(field)); }
    void Complete();  // adds what the bases have
    static void Register(const RecordClass& (*get)());
    static void DescribeRegistered();

    const char* name = "";
    const std::type_info* type = nullptr;
    size_t size = 0;
    std::vector<RecordField> fields;
    const RecordClass* base = nullptr;
    size_t baseOffset = 0;
    std::shared_ptr<void> (*make)() = nullptr;
    const RecordClass* (*choose)(const nlohmann::ordered_json&) = nullptr;
};

// Absent, zero or false, whatever the class makes of it.
void MakeEmpty(const ValueType& type, void* value);

// Makes a class known by name before it is first used.
template <class T>
struct RecordRegistration {
    RecordRegistration() { RecordClass::Register(&RecordClass::Of<T>); }
};

// --- The types that members may have ---

template <class T>
struct ValueTypeOf {
    static ValueType Make() {
        if constexpr (std::is_enum_v<T>) {
            static_assert(sizeof(T) == sizeof(int32_t));
            ValueType type{.kind = ValueKind::Enum, .size = sizeof(T)};
            if constexpr (requires { RecordName(T{}); }) type.name = RecordName(T{});
            return type;
        } else {
            return {.kind = ValueKind::Record, .size = sizeof(T), .record = &RecordClass::Of<T>};
        }
    }
};

template <ValueKind KIND, class T>
struct PlainValueType {
    static ValueType Make() { return {.kind = KIND, .size = sizeof(T)}; }
};
template <>
struct ValueTypeOf<bool> : PlainValueType<ValueKind::Bool, bool> {};
template <>
struct ValueTypeOf<int32_t> : PlainValueType<ValueKind::Int, int32_t> {};
template <>
struct ValueTypeOf<int64_t> : PlainValueType<ValueKind::Long, int64_t> {};
template <>
struct ValueTypeOf<float> : PlainValueType<ValueKind::Float, float> {};
template <>
struct ValueTypeOf<double> : PlainValueType<ValueKind::Double, double> {};
template <>
struct ValueTypeOf<OptionalText> : PlainValueType<ValueKind::Text, OptionalText> {};

template <class T>
struct ValueTypeOf<std::vector<T>> {
    static_assert(!std::is_same_v<T, bool>, "a list of bool has no items of its own");
    using List = std::vector<T>;
    static ValueType Make() {
        return {
            .kind = ValueKind::List,
            .size = sizeof(List),
            .element = &TypeOf<T>(),
            .count = [](const void* list) { return static_cast<const List*>(list)->size(); },
            .resize = [](void* list, size_t count) { static_cast<List*>(list)->resize(count); },
            .item = [](void* list, size_t index) -> void* { return &(*static_cast<List*>(list))[index]; }};
    }
};

template <class T>
struct ValueTypeOf<Array<T>> {
    static ValueType Make() {
        ValueType type = ValueTypeOf<std::vector<T>>::Make();
        type.isArray = true;
        return type;
    }
};

template <class T>
struct ValueTypeOf<OrderedMap<T>> {
    using Map = OrderedMap<T>;
    static ValueType Make() {
        return {.kind = ValueKind::Map,
                .size = sizeof(Map),
                .element = &TypeOf<T>(),
                .count = [](const void* map) { return static_cast<const Map*>(map)->size(); },
                .resize = [](void* map, size_t count) { static_cast<Map*>(map)->resize(count); },
                .item = [](void* map, size_t index) -> void* {
                    return &(*static_cast<Map*>(map)).at(index).second;
                },
                .key = [](void* map, size_t index) { return &(*static_cast<Map*>(map)).at(index).first; }};
    }
};

template <class T>
struct ValueTypeOf<std::optional<T>> {
    using Optional = std::optional<T>;
    static ValueType Make() {
        return {.kind = ValueKind::Optional,
                .size = sizeof(Optional),
                .element = &TypeOf<T>(),
                .count = [](const void* optional) -> size_t {
                    return static_cast<const Optional*>(optional)->has_value();
                },
                .resize =
                    [](void* optional, size_t count) {
                        static_cast<Optional*>(optional)->reset();
                        if (count) static_cast<Optional*>(optional)->emplace();
                    },
                .item = [](void* optional, size_t) -> void* { return &**static_cast<Optional*>(optional); }};
    }
};

template <class T>
struct ValueTypeOf<std::shared_ptr<T>> {
    using Reference = std::shared_ptr<T>;
    static ValueType Make() {
        return {.kind = ValueKind::Reference,
                .size = sizeof(Reference),
                .record = &RecordClass::Of<T>,
                .target =
                    [](const void* reference) {
                        const Reference& known = *static_cast<const Reference*>(reference);
                        T* record = known.get();
                        const bool isShared = known.use_count() > 1;
                        if constexpr (std::is_polymorphic_v<T>) {
                            const bool isOther = record && typeid(*record) != typeid(T);
                            const RecordClass* actual =
                                isOther ? RecordClass::Find(typeid(*record)) : nullptr;
                            if (actual) return RecordPointer{actual, dynamic_cast<void*>(record), isShared};
                        }
                        return RecordPointer{&RecordClass::Of<T>(), record, isShared};
                    },
                .refer =
                    [](void* reference, const std::shared_ptr<void>& owner, void* record) {
                        *static_cast<Reference*>(reference) = Reference(owner, static_cast<T*>(record));
                    }};
    }
};

template <class T>
const ValueType& TypeOf() {
    static const ValueType type = ValueTypeOf<T>::Make();
    return type;
}

// --- Records of the engine's mathematics ---

void DescribeRecord(Fields<Vector2>& fields);
void DescribeRecord(Fields<Vector3>& fields);
void DescribeRecord(Fields<Quaternion>& fields);

}  // namespace engine
