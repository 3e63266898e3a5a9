/*
 * Checks a designer's JSON record against the form of its collection and names, in words for
 * people, the fields that can't be right. A form holds the accepted types, the JSON pointers that
 * are needed and an example, and the example is the measure: a field passes when its value is like
 * the example's at the same pointer. The other functions settle which file names belong to a
 * record's id. They collect or replace those names in one walk through the whole JSON, and keep no
 * state between calls.
 */
#include "app/net/uploads/record_form.h"

#include <algorithm>
#include <map>

#include "app/catalogue/assets/texture_compression_loader.h"
#include "app/core/texts/lower_case.h"
#include "engine/io/record_json.h"

namespace app {

using engine::Json;

// Throws std::out_of_range for a collection other than the three below. Each pointer in `needed`
// has to exist in the example too, because WrongFieldsOf reads it there with `at`: whoever adds a
// field adds it in both places.
const RecordForm& RecordForm::Of(const std::string& collection) {
    static const std::map<std::string, RecordForm> FORMS = {
        {"models3d",
         {{"model3D"},
          {"/low"},
          R"({
  "type": "model3D",
  "low": "nube.obj"
})"}},
        {"materials",
         {{"material", "constructiveMaterial", "hdr"},
          {"/name", "/platform/0", "/low"},
          R"({
  "type": "material",
  "name": "Roble",
  "platform": ["home"],
  "low": {
    "albedoColor": "#FFFFFF",
    "albedo": {
      "desktop": { "etc2":
        { "low": "roble.pvr", "medium": "roble.pvr", "high": "roble.pvr" } },
      "android": { "etc2":
        { "low": "roble.pvr", "medium": "roble.pvr", "high": "roble.pvr" } }
    }
  }
})"}},
        {"objects",
         {{"object", "constructiveObject"},
          {"/name", "/platform/0", "/thumbnail", "/info/dimensions/height", "/info/dimensions/length",
           "/info/dimensions/width", "/filters/subType/0", "/low/model3D_id", "/low/materials_ids/0"},
          R"({
  "type": "object",
  "name": "Silla Nube",
  "platform": ["home"],
  "thumbnail": "nube.png",
  "info": { "dimensions": { "height": 820, "length": 450, "width": 500 } },
  "filters": { "subType": ["objeto", "sillas"] },
  "low": { "model3D_id": "nube", "materials_ids": ["roble"] }
})"}}};
    return FORMS.at(collection);
}

// The point is part of the comparison, so that "nube2.obj" doesn't belong to "nube".
bool IsOwnFile(const std::string& name, const std::string& id) {
    return name.starts_with(id + ".");
}

// For "nube", "nube_normal.pvr" goes on at 5, past the id's 4 characters and a separator, and
// becomes "nube.normal.pvr"; "Nube.png" becomes "nube.png". Without a separator, as in
// "nubes.obj", the whole name is put behind the id: "nube.nubes.obj". The same happens when
// nothing follows the separators.
std::string AsOwnFile(const std::string& name, const std::string& id) {
    const size_t rest = name.find_first_not_of("_-. ", id.size());
    const bool hasItsName = LowerCase(name).starts_with(LowerCase(id)) && rest > id.size();
    return id + "." + (hasItsName && rest != name.npos ? name.substr(rest) : name);
}

// Has to be the id that the examples use for their own files. By it IsLike tells "nube.obj", which
// must carry the record's id, from "Roble", which may be any text.
static const std::string SAMPLE_ID = "nube";

// The kind of the sample decides: a number asks for one above zero, an object for an object, an
// own file for one of this id, and other text for text that isn't empty. Null fits none of them.
static bool IsLike(const Json& value, const Json& sample, const std::string& id) {
    if (sample.is_number()) return value.is_number() && value > 0;
    if (!sample.is_string()) return value.is_object();
    if (!value.is_string()) return false;
    const std::string text = value;
    return IsOwnFile(sample, SAMPLE_ID) ? IsOwnFile(text, id) : !text.empty();
}

// What has to be there in place of another file's name: " (mesa.obj → sofa.obj)".
static std::string Correction(const Json& value, const Json& sample, const std::string& id) {
    // A field that is missing or empty has no name to correct, so it is listed without an arrow.
    const bool isFile =
        value.is_string() && value != "" && sample.is_string() && IsOwnFile(sample, SAMPLE_ID);
    if (!isFile) return "";
    // Keeps what follows the example's id: "nube.obj" from position 4 is ".obj", which makes
    // "sofa.obj" for "sofa".
    return " (" + value.get<std::string>() + " → " + id + sample.get<std::string>().substr(SAMPLE_ID.size()) +
           ")";
}

// "/filters/subType/0" is "filters.subType" to people.
static std::string NameOf(std::string field) {
    if (field.ends_with("/0")) field.resize(field.size() - 2);
    std::replace(field.begin(), field.end(), '/', '.');
    // The pointer's leading slash has become a point by now and is dropped.
    return field.substr(1);
}

// Every device shows the textures for Android: without them a material would be white.
static bool LacksTextures(const Json& files) {
    // Flattening puts the leaves of all levels side by side, so one pass finds a file name however
    // deeply it is nested. A use that names no file lacks nothing.
    const Json names = files.flatten();
    const bool isNamed = std::any_of(names.begin(), names.end(),
                                     [](const Json& name) { return name.is_string() && name != ""; });
    const auto texture = engine::ReadFlatJson<TexturePlatform>(engine::ToText(files));
    return isNamed && !TextureCompressionLoader::GetTexturePathByPlatform(texture.value);
}

std::string RecordForm::WrongFieldsOf(const Json& record, const std::string& id) const {
    const Json& type = engine::Member(record, "type");
    std::string wrong = std::count(types.begin(), types.end(), type) ? "" : "type";
    const auto add = [&wrong](const std::string& field) { wrong += (wrong.empty() ? "" : ", ") + field; };
    for (const std::string use : {"albedo", "normal", "roughness", "emissor"}) {
        if (LacksTextures(engine::Member(engine::Member(record, "low"), use)))
            add("low." + use + ".android.etc2");
    }
    const Json sample = Json::parse(example);
    for (const std::string& field : needed) {
        const Json::json_pointer place(field);
        // `at` throws where a pointer leads nowhere, hence the question before it. A missing field
        // becomes null, which IsLike refuses, and so it is listed like a wrong one.
        const Json value = record.contains(place) ? record.at(place) : Json();
        if (!IsLike(value, sample.at(place), id))
            add(NameOf(field) + Correction(value, sample.at(place), id));
    }
    return wrong;
}

bool IsRecord(const std::string& fileName) {
    return LowerCase(fileName).ends_with(".json");
}

std::set<std::string> OwnFilesOf(const Json& record, const std::string& id) {
    std::set<std::string> names;
    // Hands every name back unchanged, so that the walk collects and replaces nothing.
    WithOwnFiles(record, id, [&names](const std::string& name) { return *names.insert(name).first; });
    return names;
}

Json WithOwnFiles(Json record, const std::string& id,
                  const std::function<std::string(const std::string& name)>& rename) {
    // Text that merely begins with the id and a point gets here as well, so `rename` has to return
    // what it doesn't know as it is. Keys of objects aren't looked at, just values.
    if (record.is_string() && IsOwnFile(record, id)) return rename(record);
    if (record.is_structured()) {
        // Parts are moved into the call and back, which spares a copy of the whole subtree at
        // every level.
        for (Json& part : record) part = WithOwnFiles(std::move(part), id, rename);
    }
    return record;
}

}  // namespace app
