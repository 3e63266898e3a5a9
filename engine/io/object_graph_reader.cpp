/*
 * Fills records from an object graph that GraphStream has already taken apart. Reading the root
 * makes its record and queues it; ReadRoot then works through the queue, and each record filled
 * may queue those it refers to. Because records are made once per stored object and filled later,
 * shared objects stay shared, cycles end, and long chains of references need no recursion. Memory
 * is charged to one budget before it is used, and the first error found in the queue ends the
 * work.
 */
#include <algorithm>

#include "engine/io/object_graph.h"
#include "engine/io/object_graph_stream.h"

namespace engine {

namespace {

// Only records and lists stored in place nest; what is referred to is filled later.
constexpr int MAX_DEPTH = 100;

class GraphReader {
public:
    // Records take more memory than their stored form, but not without limit: a list may be referred to very
    // often.
    explicit GraphReader(const GraphStream& stream, size_t streamSize)
        : stream(stream), memoryLeft(uint64_t{64} * streamSize + 65536) {}

    std::string error;

    void ReadRoot(const ValueType& reference, void* root) {
        const GraphValue value = stream.Root();
        Read(reference, root, value, 0);
        if (!reference.target(root).record) {
            const auto* object = std::get_if<const GraphObject*>(&value);
            error = "Object graph: the root is no " + std::string(reference.record().Name()) +
                    (object && (*object)->type ? " but a " + std::string((*object)->type->name) : "");
        }
        // Counted by index, and the entry below is copied, because Fill may append to unfilled and
        // move its entries.
        for (size_t i = 0; i < unfilled.size() && error.empty(); ++i) {
            const auto [record, object] = unfilled[i];
            // Depth starts anew for each record, as it counts only what is nested in place.
            Fill(record, *object, 0);
        }
    }

private:
    // Members that the stream lacks read as null.
    void Fill(RecordPointer record, const GraphObject& object, int depth) {
        // Charged per filling, since an object stored once may be read in many places.
        if (!Spend(object.values.size())) return;
        for (const RecordField& field : record.type->AllFields()) {
            if (field.use != FieldUse::Property) {
                Read(*field.type, field.In(record.record), object.Member(field.name), depth);
            }
        }
    }

    void Read(const ValueType& type, void* target, const GraphValue& stored, int depth) {
        // Emptied first, so that each early return below, for null, an error or a value of the
        // wrong kind, leaves a defined state.
        MakeEmpty(type, target);
        if (depth > MAX_DEPTH) error = "Object graph: nested too deeply";
        const GraphValue value = stream.Resolve(stored);
        if (!error.empty() || std::holds_alternative<std::monostate>(value)) return;
        if (type.kind == ValueKind::Optional) {
            // An optional gets its value only after the check for null, so a stored null leaves it
            // absent.
            type.resize(target, 1);
            return Read(*type.element, type.item(target, 0), value, depth);
        }
        if (const auto* text = std::get_if<std::string_view>(&value)) {
            // Each copy is charged, because many references may lead to one stored text. Text for
            // a member of another kind is ignored.
            if (type.kind == ValueKind::Text && Spend(text->size()))
                *static_cast<OptionalText*>(target) = *text;
        } else if (const auto* object = std::get_if<const GraphObject*>(&value)) {
            ReadObject(type, target, **object, depth);
        } else if (const auto* whole = std::get_if<int64_t>(&value)) {
            // Passed in both forms, so that a stored 3 also fills a float or double member with
            // 3.0.
            SetNumber(type.kind, target, *whole, static_cast<double>(*whole));
        } else {
            // A stored fraction reaches only float and double members; the whole-number kinds get
            // 0.
            SetNumber(type.kind, target, 0, std::get<double>(value));
        }
    }

    void ReadObject(const ValueType& type, void* target, const GraphObject& object, int depth) {
        switch (type.kind) {
            case ValueKind::Enum:
                // Enums are objects with their number in this member. The depth grows because the
                // member could refer back to its own object, and only the depth limit would end
                // that.
                return Read(type, target, object.Member("value__"), depth + 1);
            case ValueKind::Record:
                return Fill({&type.record(), target}, object, depth + 1);
            case ValueKind::Reference:
                return Refer(type, target, object);
            case ValueKind::List:
                return ReadList(type, target, object, depth);
            default:
                return;
        }
    }

    // A plain array has no class, and its values are the items. A library list keeps an array in
    // _items and the number in use in _size: with room for 4 and a size of 3, three items are
    // read.
    void ReadList(const ValueType& type, void* list, const GraphObject& object, int depth) {
        const GraphObject* items = &object;
        size_t count = object.values.size();
        if (object.type) {  // a list of the system's library, with room for more items than it has
            const GraphValue array = stream.Resolve(object.Member("_items"));
            const GraphValue size = object.Member("_size");
            if (!std::holds_alternative<const GraphObject*>(array) || !std::holds_alternative<int64_t>(size))
                return;
            items = std::get<const GraphObject*>(array);
            // The size comes from the stream, so it is held between 0 and the number of items
            // really there.
            count = std::clamp<int64_t>(std::get<int64_t>(size), 0, items->values.size());
        }
        // Must come before resize, or a large count would take the memory before it is refused.
        if (!Spend(uint64_t{count} * type.element->size)) return;
        type.resize(list, count);
        for (size_t i = 0; i < count; ++i)
            Read(*type.element, type.item(list, i), items->values[i], depth + 1);
    }

    // Makes the record where it is first referred to. An object of a class that doesn't fit is absent.
    void Refer(const ValueType& type, void* reference, const GraphObject& object) {
        if (!object.type) return;
        const RecordClass& declared = type.record();
        // Kept by the stored object's address, so a second reference to it finds the same record.
        Made& made = madeOf[&object];
        if (!made.type) {
            const RecordClass* actual = RecordClass::Find(object.type->name, declared);
            if (!actual || !Spend(actual->Size())) return;
            // Entered before any member is read: a reference back to this object then finds the
            // record and makes no second one.
            made = {actual, actual->New()};
            if (made.record) unfilled.push_back({{actual, made.record.get()}, &object});
        }
        // Checked for each reference, as a later one may be declared with another class than the
        // one that made the record.
        if (!made.record || !made.type->IsA(declared)) return;
        // Passes on the shared owner along with the address of the declared class's part of the
        // record.
        type.refer(reference, made.record, made.type->Cast(made.record.get(), declared));
    }

    static void SetNumber(ValueKind kind, void* target, int64_t whole, double number) {
        switch (kind) {
            case ValueKind::Bool:
                *static_cast<bool*>(target) = whole != 0;
                break;
            case ValueKind::Int:
            case ValueKind::Enum:
                *static_cast<int32_t*>(target) = static_cast<int32_t>(whole);
                break;
            case ValueKind::Long:
                *static_cast<int64_t*>(target) = whole;
                break;
            case ValueKind::Float:
                *static_cast<float*>(target) = static_cast<float>(number);
                break;
            case ValueKind::Double:
                *static_cast<double*>(target) = number;
                break;
            default:
                break;
        }
    }

    // False also after an earlier error, so callers stop then too. The budget drops to 0 at worst
    // and doesn't wrap around.
    bool Spend(uint64_t bytes) {
        if (bytes > memoryLeft) error = "Object graph: it would take too much memory";
        memoryLeft -= std::min(bytes, memoryLeft);
        return error.empty();
    }

    struct Made {
        const RecordClass* type = nullptr;
        std::shared_ptr<void> record;
    };
    struct Unfilled {
        // Not an owner; madeOf keeps the record alive until the queue is done.
        RecordPointer record;
        const GraphObject* object;
    };
    const GraphStream& stream;
    // 64 times the stream's size plus 65536: a stream of 1000 bytes may use 129536.
    uint64_t memoryLeft;
    std::unordered_map<const GraphObject*, Made> madeOf;
    std::vector<Unfilled> unfilled;
};

}  // namespace

std::string ReadGraphInto(const ValueType& reference, void* root, std::span<const uint8_t> bytes) {
    const GraphStream stream(bytes);
    if (!stream.Error().empty()) return stream.Error();
    GraphReader reader(stream, bytes.size());
    reader.ReadRoot(reference, root);
    // After an error the caller gets an empty root, not a half-filled one.
    if (!reader.error.empty()) MakeEmpty(reference, root);
    return reader.error;
}

}  // namespace engine
