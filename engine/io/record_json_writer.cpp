/*
 * Writes a value of a described type as JSON text. WriteJsonOf makes one JsonWriter per call,
 * whose Write chooses by the kind of the value and comes back to itself through records, members,
 * lists and maps. Everything is appended to one text, whose last character tells whether a comma
 * is due. The stack of records still being written keeps references from running in circles, and
 * the nulls setting decides only whether absent members are named.
 */
#include <fmt/format.h>

#include <algorithm>
#include <cmath>

#include "engine/io/json.h"
#include "engine/io/record_json.h"

namespace engine {

namespace {

class JsonWriter {
public:
    explicit JsonWriter(Nulls nulls) : nulls(nulls) {}

    std::string text;

    void Write(const ValueType& type, const void* value) {
        // Settled first, so that the cases below may count on a reference having a record and an
        // optional having an item.
        if (IsAbsent(type, value)) {
            text += "null";
            return;
        }
        void* const items = const_cast<void*>(value);  // lists have one way to their items, for readers too
        switch (type.kind) {
            case ValueKind::Bool:
                text += *static_cast<const bool*>(value) ? "true" : "false";
                break;
            case ValueKind::Int:
            // An enum is read through an int32_t, so the enums described have to be of that size.
            case ValueKind::Enum:
                text += std::to_string(*static_cast<const int32_t*>(value));
                break;
            case ValueKind::Long:
                text += std::to_string(*static_cast<const int64_t*>(value));
                break;
            case ValueKind::Float:
                WriteNumber(*static_cast<const float*>(value));
                break;
            case ValueKind::Double:
                WriteNumber(*static_cast<const double*>(value));
                break;
            case ValueKind::Text:
                WriteText(*static_cast<const OptionalText*>(value));
                break;
            case ValueKind::Json:
                text += ToText(*static_cast<const Json*>(value));
                break;
            case ValueKind::Record:
                WriteRecord({&type.record(), items});
                break;
            case ValueKind::Reference:
                WriteRecord(type.target(value));
                break;
            case ValueKind::Optional:
                Write(*type.element, type.item(items, 0));
                break;
            case ValueKind::List:
                WriteList(type, items);
                break;
            case ValueKind::Map:
                text += '{';
                for (size_t i = 0; i < type.count(items); ++i) {
                    // Entries count as members, so Skip drops a null entry together with its key.
                    WriteMember(*type.key(items, i), *type.element, type.item(items, i));
                }
                text += '}';
        }
    }

private:
    static bool IsAbsent(const ValueType& type, const void* value) {
        switch (type.kind) {
            case ValueKind::Text:
                return static_cast<const OptionalText*>(value)->IsAbsent();
            case ValueKind::Json:
                return static_cast<const Json*>(value)->is_null();
            case ValueKind::Reference:
                return !type.target(value).record;
            case ValueKind::Optional:
                return !type.count(value);
            default:
                return false;
        }
    }

    template <class Number>
    void WriteNumber(Number number) {
        if (std::isnan(number)) return WriteText("NaN");
        if (std::isinf(number)) return WriteText(number > 0 ? "Infinity" : "-Infinity");
        // fmt gives the shortest digits that lead back to the same number of this type, so 0.1f
        // stays 0.1 instead of growing the digits it would show as a double. Then 1 becomes 1.0
        // and 1e-05 becomes 1E-05.
        std::string digits = fmt::format("{}", number);
        const size_t exponent = digits.find('e');
        if (exponent != std::string::npos) {
            digits[exponent] = 'E';
        } else if (digits.find('.') == std::string::npos) {
            digits += ".0";
        }
        text += digits;
    }

    void WriteText(std::string_view value) {
        // Bytes of UTF-8 beyond ASCII fail this test whether char is signed or not: they are
        // either negative or above 126.
        const auto isPlain = [](char c) { return c >= ' ' && c < 127 && c != '"' && c != '\\'; };
        if (!std::all_of(value.begin(), value.end(), isPlain)) {
            text += ToText(value);
            return;
        }
        text += '"';
        text += value;
        text += '"';
    }

    void WriteRecord(RecordPointer pointer) {
        // Put on the stack before its fields, so that a field pointing to the record itself is
        // noticed, and taken off afterwards, so that a corner shared by two walls is written in
        // both.
        open.push_back(pointer.record);
        text += '{';
        for (const RecordField& field : pointer.type->AllFields()) {
            if (field.use == FieldUse::Graph) continue;
            const void* const value = field.In(pointer.record);
            // A computed field has no stored value to point at, so compute hands its result to
            // this callback.
            const auto write = [&](const void* found) { WriteMember(field.name, *field.type, found); };
            field.compute ? field.compute(value, write) : write(value);
        }
        text += '}';
        open.pop_back();
    }

    void WriteMember(std::string_view name, const ValueType& type, const void* value) {
        if (nulls == Nulls::Skip && IsAbsent(type, value)) return;
        if (LeadsBack(type, value)) return;
        Separate();
        WriteText(name);
        text += ':';
        Write(type, value);
    }

    void WriteList(const ValueType& type, void* list) {
        text += '[';
        for (size_t i = 0; i < type.count(list); ++i) {
            const void* const item = type.item(list, i);
            // A null item stays even under Skip, but one that leads back is dropped and later
            // items move up.
            if (LeadsBack(*type.element, item)) continue;
            Separate();
            Write(*type.element, item);
        }
        text += ']';
    }

    // Nothing but an opening bracket ends in one, since texts end in their quotation mark.
    void Separate() {
        if (text.back() != '{' && text.back() != '[') text += ',';
    }

    bool LeadsBack(const ValueType& type, const void* value) const {
        if (type.kind != ValueKind::Reference) return false;
        const void* const record = type.target(value).record;
        return record && std::find(open.begin(), open.end(), record) != open.end();
    }

    const Nulls nulls;
    std::vector<const void*> open;  // the records being written, outermost first
};

}  // namespace

std::string WriteJsonOf(const ValueType& type, const void* value, Nulls nulls) {
    JsonWriter writer(nulls);
    writer.Write(type, value);
    return std::move(writer.text);
}

}  // namespace engine
