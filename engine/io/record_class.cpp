/*
 * Keeps the register of record classes and completes what each class says about itself.
 * Registering only stores a function; a look-up by name or type first runs the stored functions,
 * which describe and complete their classes, and files the results under both keys.
 */
#include "engine/io/record_class.h"

#include <algorithm>
#include <cstring>
#include <typeindex>
#include <unordered_map>

#include "engine/io/json.h"
#include "engine/io/record_description.h"

namespace engine {

namespace {

struct KnownClasses {
    std::vector<const RecordClass& (*)()> undescribed;
    std::unordered_multimap<std::string_view, const RecordClass*> byName;
    std::unordered_map<std::type_index, const RecordClass*> byType;

    // Built on the first call, so registrations that run while source files set up their statics
    // find it ready in whatever order they come.
    static KnownClasses& Instance() {
        static KnownClasses known;
        return known;
    }
};

}  // namespace

void RecordClass::Register(const RecordClass& (*get)()) {
    KnownClasses::Instance().undescribed.push_back(get);
}

void RecordClass::DescribeRegistered() {
    KnownClasses& known = KnownClasses::Instance();
    // The list is emptied before the loop, so a registration made during a description goes to the
    // new list and not into the one being walked.
    for (const auto get : std::exchange(known.undescribed, {})) {
        const RecordClass& record = get();
        known.byName.emplace(record.name, &record);
        known.byType.emplace(*record.type, &record);
    }
}

const RecordClass* RecordClass::Find(std::string_view name, const RecordClass& declared) {
    DescribeRegistered();
    const auto [first, last] = KnownClasses::Instance().byName.equal_range(name);
    // Classes may share a name, so the declared class decides between them.
    const auto found =
        std::find_if(first, last, [&](const auto& entry) { return entry.second->IsA(declared); });
    return found == last ? nullptr : found->second;
}

const RecordClass* RecordClass::Find(const std::type_info& type) {
    DescribeRegistered();
    const auto& byType = KnownClasses::Instance().byType;
    const auto found = byType.find(type);
    return found == byType.end() ? nullptr : found->second;
}

void RecordClass::Complete() {
    if (base) {
        // The base was completed when Extends() asked for it, so its list already holds what its
        // own bases have. Copies are shifted: a field at 8 in a base that starts at 16 lies at 24
        // here.
        for (RecordField field : base->fields) {
            field.offset += baseOffset;
            fields.push_back(std::move(field));
        }
    }
    std::stable_partition(fields.begin(), fields.end(),
                          [](const RecordField& field) { return field.use != FieldUse::Property; });
}

void MakeEmpty(const ValueType& type, void* value) {
    switch (type.kind) {
        case ValueKind::Text:
            *static_cast<OptionalText*>(value) = OptionalText();
            break;
        case ValueKind::Json:
            *static_cast<Json*>(value) = nullptr;
            break;
        case ValueKind::Record:
            // Goes member by member because members may own storage; computed ones have no place
            // to write to.
            for (const RecordField& field : type.record().AllFields()) {
                if (!field.compute) MakeEmpty(*field.type, field.In(value));
            }
            break;
        case ValueKind::Reference:
            type.refer(value, nullptr, nullptr);
            break;
        case ValueKind::Optional:
        case ValueKind::List:
        case ValueKind::Map:
            type.resize(value, 0);
            break;
        default:
            // Numbers, booleans and enumerations are left, for which zero bytes mean 0 or false.
            std::memset(value, 0, type.size);
    }
}

// Object graphs store these as classes of the format's own library, which all its readers have.
#define NUMERICS(name)      \
    "System.Numerics." name \
    ", System.Numerics, Version=4.0.0.0, Culture=neutral, PublicKeyToken=b77a5c561934e089"

void DescribeRecord(Fields<Vector2>& fields) {
    fields.Called(NUMERICS("Vector2"));
    ZELMORA_FIELDS(x, y)
}

void DescribeRecord(Fields<Vector3>& fields) {
    fields.Called(NUMERICS("Vector3"));
    ZELMORA_FIELDS(x, y, z)
}

void DescribeRecord(Fields<Quaternion>& fields) {
    fields.Called(NUMERICS("Quaternion"));
    ZELMORA_FIELDS(x, y, z, w)
}

}  // namespace engine
