/*
 * Reads JSON into values whose types are known only by their descriptions. A text becomes a
 * sequence of views, and one reader walks these together with the type, calling itself for members
 * and elements. In strict mode the first misfit ends the walk, and the way back out collects the
 * path for the error. In flat mode misfits are passed over, and nested values that the text lacks
 * are made.
 */
#include <fmt/format.h>

#include <algorithm>
#include <cmath>
#include <limits>

#include "engine/io/json.h"
#include "engine/io/json_view.h"
#include "engine/io/record_json.h"

namespace engine {

namespace {

class JsonReader {
public:
    JsonReader(bool flat, Nulls nulls) : flat(flat), nulls(nulls) {}

    // Empty exactly when nothing was wrong. A failure reads like "JSON at a.b[2]: expected a
    // number".
    std::string Error() const {
        if (problem.empty()) return {};
        return "JSON" + (place.empty() ? "" : " at " + place) + ": " + problem;
    }

    bool Read(const ValueType& type, void* value, const JsonView& json) {
        if (IsNull(json)) return ReadNull(type, value);
        switch (type.kind) {
            case ValueKind::Text:
                return ReadText(*static_cast<OptionalText*>(value), json);
            case ValueKind::Json:
                *static_cast<Json*>(value) = ParseJson(json.text).value;
                return true;
            case ValueKind::Record:
                return ReadRecord(type.record(), value, json);
            case ValueKind::Reference:
                return ReadReference(type, value, json);
            case ValueKind::Optional:
                // Resizing an optional throws away its value, so one that is already there is kept
                // and read into.
                if (!type.count(value)) type.resize(value, 1);
                return Read(*type.element, type.item(value, 0), json);
            case ValueKind::List:
                return ReadList(type, value, json);
            case ValueKind::Map:
                return ReadMap(type, value, json);
            default:
                return json.IsStructured() ? Wrong("a number") : ReadNumber(type.kind, value, json.Plain());
        }
    }

private:
    static bool IsNull(const JsonView& json) { return json.kind == JsonView::Kind::Null; }

    // Flat records pass over what doesn't fit.
    bool Wrong(const char* expected) {
        // The answer is what callers return: true lets a flat reader go on, false makes a strict
        // one unwind. A flat reader thus never has a problem or a place.
        if (!flat) problem = std::string("expected ") + expected;
        return flat;
    }

    bool ReadNull(const ValueType& type, void* value) {
        // Members, list elements and map values sort out their nulls beforehand, so this meets a
        // null that is the whole document. The comparison relies on ValueKind listing the numeric
        // kinds up to Enum first.
        if (type.kind == ValueKind::Record || type.kind <= ValueKind::Enum) return Wrong("a value");
        MakeEmpty(type, value);
        return true;
    }

    bool ReadText(OptionalText& text, const JsonView& json) {
        if (json.IsStructured()) return Wrong("a text");
        // The assignment makes the text present, even when it is empty.
        text = json.String();
        return true;
    }

    // Servers write numbers as text now and then.
    bool ReadNumber(ValueKind kind, void* value, const Json& json) {
        if (json.is_string()) {
            // The text is parsed as JSON of its own: "12" gives 12 and "true" gives 1. Only a
            // number or boolean is passed on, so this goes one level deep.
            const Json inner = ParseJson(json.get_ref<const std::string&>()).value;
            return inner.is_number() || inner.is_boolean() ? ReadNumber(kind, value, inner)
                                                           : Wrong("a number");
        }
        const double number = json.is_boolean() ? json.get<bool>() : json.get<double>();
        switch (kind) {
            case ValueKind::Bool:
                *static_cast<bool*>(value) = number != 0;
                return true;
            case ValueKind::Float:
                *static_cast<float*>(value) = ToFloat(number);
                return true;
            case ValueKind::Double:
                *static_cast<double*>(value) = number;
                return true;
            case ValueKind::Long:
                // Whole numbers skip the double, which is exact only up to 2^53: 9007199254740993
                // would end in 2. Unsigned ones above the signed range are refused, as they would
                // turn negative.
                if (json.is_number_float() || json.is_boolean()) return ReadWhole<int64_t>(value, number);
                if (json.is_number_unsigned() && json.get<uint64_t>() > INT64_MAX)
                    return Wrong("a whole number");
                *static_cast<int64_t*>(value) = json.get<int64_t>();
                return true;
            // Int and Enum are left; enumerations are stored in 32 bits, so both are written
            // alike.
            default:
                return ReadWhole<int32_t>(value, number);
        }
    }

    // Of all floats, this one alone becomes its neighbour when its shortest text is read as a double first.
    static float ToFloat(double number) {
        constexpr double EXCEPTION = 7.038531e-26;
        // Comparing exactly works because the literal and the text give the same double. The sign
        // is carried over, so the negative number is treated too.
        if (std::abs(number) == EXCEPTION) return std::copysign(7.038531e-26f, static_cast<float>(number));
        return static_cast<float>(number);
    }

    template <class Whole>
    bool ReadWhole(void* value, double number) {
        // The first number above the range is a power of two, which a double holds exactly.
        const double end = -static_cast<double>(std::numeric_limits<Whole>::min());
        // For 32 bits, end is 2147483648: 2147483647 and -2147483648 pass, 2147483648 and 3.5
        // don't. NaN fails the first test and infinity a range test. The cast must come after,
        // since out of range it is undefined.
        if (number != std::trunc(number) || number < -end || number >= end) return Wrong("a whole number");
        *static_cast<Whole*>(value) = static_cast<Whole>(number);
        return true;
    }

    bool ReadList(const ValueType& type, void* list, const JsonView& json) {
        if (json.kind != JsonView::Kind::List) return Wrong("a list");
        // Going through zero drops the old elements, so all start out fresh. A null then leaves
        // its element as made: [1, null, 3] gives 1, 0, 3 in a list of numbers.
        type.resize(list, 0);
        type.resize(list, json.Count());
        size_t i = 0;
        for (const JsonView* element = json.Inner(); element != json.Next(); element = element->Next()) {
            if (!IsNull(*element) && !Read(*type.element, type.item(list, i), *element)) {
                return In(fmt::format("[{}]", i));
            }
            ++i;
        }
        return true;
    }

    bool ReadMap(const ValueType& type, void* map, const JsonView& json) {
        if (json.kind != JsonView::Kind::Object) return Wrong("an object");
        type.resize(map, 0);
        type.resize(map, json.Count());
        size_t i = 0;
        // A name and its value are neighbouring views, so the step to the next name starts from
        // the value and passes over whatever is nested in it. A repeated name gets an entry of its
        // own, and Find() on the map answers the first.
        for (const JsonView* name = json.Inner(); name != json.Next(); name = name[1].Next()) {
            const JsonView& element = name[1];
            *type.key(map, i) = name->String();
            if (!IsNull(element) && !Read(*type.element, type.item(map, i), element)) {
                return In(name->String());
            }
            ++i;
        }
        return true;
    }

    bool ReadReference(const ValueType& type, void* reference, const JsonView& json) {
        if (json.kind != JsonView::Kind::Object) return Wrong("an object");
        const RecordClass& declared = type.record();
        const RecordClass* wanted = declared.ChooseFor(json.Members());
        const RecordPointer current = type.target(reference);
        // A record that is already there is filled in place, so other holders see the change. It
        // is replaced only when the object asks for a particular class that it isn't.
        const bool fits = current.record && (wanted == &declared || wanted == current.type);
        // With no class chosen, or one that can't be made, the reference ends up null, and that is
        // no error.
        if (!fits && !Make(type, reference, wanted)) return true;
        // Asked again because the record may be new. The answer names its actual class, so members
        // of a derived class are read as well.
        const RecordPointer target = type.target(reference);
        return ReadRecord(*target.type, target.record, json);
    }

    static bool Make(const ValueType& type, void* reference, const RecordClass* wanted) {
        const std::shared_ptr<void> made = wanted ? wanted->New() : nullptr;
        // The reference shares ownership of the whole object while pointing at its declared part.
        // The chosen class must be the declared one or derived from it, because Cast() climbs the
        // bases until it meets that class.
        type.refer(reference, made, made ? wanted->Cast(made.get(), type.record()) : nullptr);
        return made != nullptr;
    }

    bool ReadRecord(const RecordClass& record, void* value, const JsonView& json) {
        if (json.kind != JsonView::Kind::Object) return Wrong("an object");
        // The description leads, not the text, so names that the class doesn't know are ignored.
        for (const RecordField& field : record.AllFields()) {
            if (field.compute || field.use == FieldUse::Graph) continue;
            const JsonView* member = json.Find(field.name);
            if (member && !IsNull(*member)) {
                if (!Read(*field.type, field.In(value), *member)) return In(field.name);
            } else if (flat) {
                // A text missing from an object that is there may stay absent; in a record that is
                // missing as a whole, texts become empty ones.
                Complete(*field.type, field.In(value), false);
            } else if (member && nulls == Nulls::Keep) {
                // Applies to numbers too: a null sets them to 0, whereas a missing member keeps
                // its value.
                MakeEmpty(*field.type, field.In(value));
            }
        }
        return true;
    }

    // What a flat text lacks exists all the same: nested records with the texts in them, and lists.
    void Complete(const ValueType& type, void* value, bool nested) {
        if (type.kind == ValueKind::Text) {
            auto& text = *static_cast<OptionalText*>(value);
            if (nested && text.IsAbsent()) text = "";
        } else if (type.kind == ValueKind::Record) {
            CompleteRecord(type.record(), value);
        } else if (type.kind == ValueKind::Optional && !type.count(value)) {
            // Optional numbers and texts stay without a value; only lists and records are made.
            if (type.element->kind != ValueKind::List && type.element->kind != ValueKind::Record) return;
            type.resize(value, 1);
            Complete(*type.element, type.item(value, 0), true);
        } else if (type.kind == ValueKind::Reference && !type.target(value).record) {
            const RecordClass& wanted = type.record();
            // A class that holds itself ends there.
            const bool ends = std::count(completing.begin(), completing.end(), &wanted) > 0;
            if (!ends && Make(type, value, &wanted)) CompleteRecord(wanted, type.target(value).record);
        }
    }

    void CompleteRecord(const RecordClass& record, void* value) {
        // Holds the classes on the way down to this record, not all those met, so two neighbouring
        // members of one class are both filled.
        completing.push_back(&record);
        for (const RecordField& field : record.AllFields()) {
            if (!field.compute && field.use != FieldUse::Graph) Complete(*field.type, field.In(value), true);
        }
        completing.pop_back();
    }

    bool In(std::string_view name) {
        // Runs from the inside out: "[2]", then "b[2]", then "a.b[2]". An index follows its name
        // without a dot.
        const bool joined = place.empty() || place[0] == '[';
        place = std::string(name) + (joined ? "" : ".") + place;
        return false;
    }

    const bool flat;
    const Nulls nulls;
    std::string problem, place;
    std::vector<const RecordClass*> completing;
};

// Odd texts are written anew first.
template <class Read>
std::string ReadDocument(std::string_view text, Read read) {
    const std::vector<JsonView> document = ViewJson(text);
    if (!document.empty()) return read(document.front());
    const Result<Json> odd = ParseJson(text);
    // Relies on ViewJson() accepting what ToText() writes. The new text lives only until the inner
    // call returns, so values must not keep views into it.
    return odd ? ReadDocument(ToText(*odd), read) : odd.error;
}

}  // namespace

std::string ReadElementInto(const ValueType& type, void* value, const Json& element, Nulls nulls) {
    return ReadJsonInto(type, value, ToText(element), nulls);
}

std::string ReadJsonInto(const ValueType& type, void* value, std::string_view text, Nulls nulls) {
    return ReadDocument(text, [&](const JsonView& document) {
        JsonReader reader(false, nulls);
        // The result can be dropped, as Error() tells the same. After a failure, the value holds
        // what was read up to there.
        reader.Read(type, value, document);
        return reader.Error();
    });
}

std::string FillRecordFromJson(const ValueType& type, void* record, std::string_view text) {
    return ReadDocument(text, [&](const JsonView& document) -> std::string {
        // Checked before anything is written, so the record stays untouched.
        if (document.kind != JsonView::Kind::Object) return "JSON: expected an object";
        return FillRecordFromJson(type, record, document);
    });
}

std::string FillRecordFromJson(const ValueType& type, void* record, const JsonView& value) {
    // The text says why it is none.
    if (value.kind != JsonView::Kind::Object) return FillRecordFromJson(type, record, value.text);
    JsonReader(true, Nulls::Skip).Read(type, record, value);
    return {};
}

}  // namespace engine
