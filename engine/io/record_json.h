// Records as JSON text. Any value that a record can hold can be read and written by itself: a list of
// records, say.
#pragma once

#include <string>
#include <string_view>

#include "engine/io/record.h"
#include "engine/io/result.h"

namespace engine {

struct JsonView;

// What becomes of absent values: they are written as null, or left out; a null that is read makes a member
// absent, or leaves it as the class made it.
enum class Nulls { Keep, Skip };

// --- Full JSON: what is absent stays absent, and a value of the wrong kind is an error ---

template <class T>
Result<T> ReadJson(std::string_view text, Nulls nulls = Nulls::Skip);
// One element of a document that has been read with json.h.
template <class T>
Result<T> FromJson(const nlohmann::ordered_json& element, Nulls nulls = Nulls::Skip);

// Own members first, then those of the bases, then properties. A member that leads back to a record which is
// just being written is left out.
template <class T>
std::string WriteJson(const T& value, Nulls nulls = Nulls::Keep);

// --- Flat JSON: nested records, their texts and lists exist afterwards, whatever the text lacks ---

// Members that the text lacks, or that are of the wrong kind, keep their value. Answers an error, and changes
// nothing, when the text isn't a JSON object.
template <class T>
std::string FillFromJson(T& record, std::string_view text);
template <class T>
std::string FillFromJson(T& record, const JsonView& value);
template <class T>
Result<T> ReadFlatJson(std::string_view text);

// --- How it's done ---

std::string ReadJsonInto(const ValueType& type, void* value, std::string_view text, Nulls nulls);
std::string ReadElementInto(const ValueType& type, void* value, const nlohmann::ordered_json& element,
                            Nulls nulls);
std::string FillRecordFromJson(const ValueType& type, void* record, std::string_view text);
std::string FillRecordFromJson(const ValueType& type, void* record, const JsonView& value);
std::string WriteJsonOf(const ValueType& type, const void* value, Nulls nulls);

template <class T>
Result<T> ReadJson(std::string_view text, Nulls nulls) {
    Result<T> result;
    result.error = ReadJsonInto(TypeOf<T>(), &result.value, text, nulls);
    return result ? std::move(result) : Result<T>::Failed(std::move(result.error));
}

template <class T>
Result<T> FromJson(const nlohmann::ordered_json& element, Nulls nulls) {
    Result<T> result;
    result.error = ReadElementInto(TypeOf<T>(), &result.value, element, nulls);
    return result ? std::move(result) : Result<T>::Failed(std::move(result.error));
}

template <class T>
std::string WriteJson(const T& value, Nulls nulls) {
    return WriteJsonOf(TypeOf<T>(), &value, nulls);
}

template <class T>
std::string FillFromJson(T& record, std::string_view text) {
    return FillRecordFromJson(TypeOf<T>(), &record, text);
}

template <class T>
std::string FillFromJson(T& record, const JsonView& value) {
    return FillRecordFromJson(TypeOf<T>(), &record, value);
}

template <class T>
Result<T> ReadFlatJson(std::string_view text) {
    Result<T> result;
    result.error = FillFromJson(result.value, text);
    return result;
}

}  // namespace engine
