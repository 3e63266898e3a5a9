// Records: plain classes whose members, listed once, can be stored as JSON and as a binary object graph.
//
//     struct Sofa : Furniture {
//         OptionalText name;                        // may be absent
//         std::vector<OptionalText> colours;
//         std::shared_ptr<Furniture> standsOn;      // may be absent, shared or of a derived class
//         ZELMORA_DERIVED_RECORD(Sofa, Furniture, name, colours, standsOn)
//     };
//
// The names of the class and its members are the format. A member is a bool, int32_t, int64_t, float, double,
// OptionalText, an enumeration, another record or a Json; or a std::vector, Array, OrderedMap, std::optional
// or (for records) std::shared_ptr of these.
//
// One source file that includes the class also includes record_description.h: the linker misses it otherwise.
#pragma once

#include <nlohmann/json_fwd.hpp>

#include "engine/io/record_class.h"

// A record without a base, and one with a base that is a record.
#define ZELMORA_RECORD(Class, ...)    \
    ZELMORA_DESCRIBE(Class, #Class) { \
        ZELMORA_FIELDS(__VA_ARGS__)   \
    }
#define ZELMORA_DERIVED_RECORD(Class, Base, ...) \
    ZELMORA_DESCRIBE(Class, #Class) {            \
        fields.template Extends<Base>();         \
        ZELMORA_FIELDS(__VA_ARGS__)              \
    }

// For whatever else there is to say, followed by a function body that says it (or by a semicolon, with
// Class::DescribeFields defined elsewhere):
//
//     ZELMORA_DESCRIBE(Sofa, "Shop.Furniture.Sofa") {
//         fields.Extends<Furniture>();
//         ZELMORA_FIELDS(name, colours)
//         fields.Add("Legs", &Sofa::legCount);
//         fields.AddToGraph("_secret", &Sofa::secret);
//         fields.AddProperty("Price", &Sofa::Price);
//     }
#define ZELMORA_DESCRIBE(Class, Name)                                      \
    friend void DescribeRecord(engine::Fields<Class>& fields) {            \
        fields.Called(Name);                                               \
        Class::DescribeFields(fields);                                     \
    }                                                                      \
    static inline const engine::RecordRegistration<Class> IS_KNOWN_RECORD; \
    static void DescribeFields([[maybe_unused]] engine::Fields<Class>& fields)

#define ZELMORA_FIELDS(...) __VA_OPT__(ZELMORA_REPEAT(ZELMORA_EACH_FIELD(__VA_ARGS__)))

namespace engine {

// An enumeration that is stored in object graphs says its name there, next to its definition:
//     constexpr const char* RecordName(LampKind) { return "Shop.LampKind"; }

// A list that the object graph stores as a plain array.
template <class T>
struct Array : std::vector<T> {
    using std::vector<T>::vector;
};

// What a class says about itself. Names are literals.
template <class T>
class Fields {
public:
    using Record = T;

    explicit Fields(RecordClass& description) : description(description) {}

    void Called(const char* name) { description.name = name; }
    template <class Base>
    void Extends();

    template <class Value, class Owner>
    void Add(const char* name, Value Owner::*member) {
        AddMember<Value>(name, member, FieldUse::Everywhere);
    }
    // What only the object graph holds.
    template <class Value, class Owner>
    void AddToGraph(const char* name, Value Owner::*member) {
        AddMember<Value>(name, member, FieldUse::Graph);
    }
    // What only JSON holds, after all fields. A property that is computed is written and never read.
    template <class Value, class Owner>
    void AddProperty(const char* name, Value Owner::*member) {
        AddMember<Value>(name, member, FieldUse::Property);
    }
    template <class Value, class Owner>
    void AddProperty(const char* name, Value (Owner::*compute)() const);

    // Chooses the class that a JSON object is read as where exactly this class is declared; null for none.
    void ReadAs(const RecordClass* (*choose)(const nlohmann::ordered_json& object)) {
        description.choose = choose;
    }

private:
    template <class Value>
    void AddMember(const char* name, Value T::*member, FieldUse use);

    RecordClass& description;
};

}  // namespace engine

// The preprocessor's way to treat each of up to 256 names alike.
#define ZELMORA_EACH_FIELD(name, ...)                                            \
    fields.Add(#name, &std::remove_reference_t<decltype(fields)>::Record::name); \
    __VA_OPT__(ZELMORA_NEXT_FIELD ZELMORA_PARENTHESES(__VA_ARGS__))
#define ZELMORA_NEXT_FIELD() ZELMORA_EACH_FIELD
#define ZELMORA_PARENTHESES ()
#define ZELMORA_REPEAT(...) ZELMORA_REPEAT3(ZELMORA_REPEAT3(ZELMORA_REPEAT3(ZELMORA_REPEAT3(__VA_ARGS__))))
#define ZELMORA_REPEAT3(...) ZELMORA_REPEAT2(ZELMORA_REPEAT2(ZELMORA_REPEAT2(ZELMORA_REPEAT2(__VA_ARGS__))))
#define ZELMORA_REPEAT2(...) ZELMORA_REPEAT1(ZELMORA_REPEAT1(ZELMORA_REPEAT1(ZELMORA_REPEAT1(__VA_ARGS__))))
#define ZELMORA_REPEAT1(...) __VA_ARGS__
