#include "app/net/uploads/product_check.h"

#include <algorithm>
#include <set>

#include "app/catalogue/assets/model_reader.h"
#include "app/catalogue/assets/pvr_image.h"
#include "app/catalogue/assets/texture_compression_loader.h"
#include "app/catalogue/records/material_json.h"
#include "app/catalogue/records/objects_from_json.h"
#include "app/core/texts/length.h"
#include "app/core/texts/localization_helper.h"
#include "app/core/texts/lower_case.h"
#include "app/net/web_api.h"
#include "engine/io/record_json.h"
#include "engine/time/routine.h"
#include "engine/ui/label.h"

namespace app {
namespace {

using engine::OptionalText;
using engine::Promise;
using File = std::optional<engine::Bytes>;  // empty when there is none, nothing when nobody knows
using Model = engine::Shared<engine::Mesh>;

std::string About(const std::string& text, const std::string& what) {
    return text + "\n" + engine::Literal(what);
}

std::string NoAnswer() {
    return Localized("UPL_34", "El producto no se ha publicado. Vuelve a intentarlo.");
}

// --- What has been uploaded ---

Promise<File> FetchModel(const std::string& modelId) {
    const Promise<File> fetched;
    WebApi::Instance()->GetMeshFromId(
        modelId, [fetched](const File& file, const std::string&) { fetched.Resolve(file); });
    return fetched;
}

Promise<File> FetchTexture(const std::string& materialId, const std::string& name) {
    const Promise<File> fetched;
    WebApi::Instance()->GetTextureFromMaterial(materialId, name,
                                               [fetched](const File& file) { fetched.Resolve(file); });
    return fetched;
}

Promise<OptionalText> FetchMaterial(const std::string& id) {
    const Promise<OptionalText> fetched;
    WebApi::Instance()->SearchByID("materials", id,
                                   [fetched](const OptionalText& record) { fetched.Resolve(record); });
    return fetched;
}

Promise<ObjectJsonList> FetchProductsOf(const std::string& modelId) {
    const Promise<ObjectJsonList> fetched;
    WebApi::Instance()->GetObjectsByModels3D(
        modelId,
        [fetched](const OptionalText& list) {
            fetched.Resolve(engine::ReadFlatJson<ObjectsFromJSon>(list).value.objects);
        },
        [fetched](const std::string&) { fetched.Resolve(); });
    return fetched;
}

// --- Sizes ---

std::string SizeOf(float length, float height, float width, const char* unit) {
    return PlainLength(length) + " × " + PlainLength(height) + " × " + PlainLength(width) + " " + unit;
}

// A model in centimetres would stand around the whole house. Both sizes are as their files have them.
std::string MisfitOf(const Model& model, const ObjectJson& product) {
    constexpr float MILLIMETRES = 1000, TEN_TIMES = 8;  // or almost: records have round numbers
    if (!model) return {};
    const engine::Vector3 size = model->LocalBounds().Size();
    const float longest = std::max({size.x, size.y, size.z}) * MILLIMETRES;
    const float said = std::max({product.GetLength(), product.GetHeight(), product.GetWidth()});
    if (said == 0 || (longest < said * TEN_TIMES && said < longest * TEN_TIMES)) return {};
    return About(
        Localized("UPL_46",
                  "El modelo no mide lo que dice la ficha del producto. Corrige uno de los dos: el modelo va "
                  "en metros, y la ficha, en milímetros:"),
        Localized("UPL_23", "Modelo 3D") + ": " + SizeOf(size.x, size.y, size.z, "m") + "\n" +
            Localized("UPL_25", "Ficha del producto") + ": " +
            SizeOf(product.GetLength(), product.GetHeight(), product.GetWidth(), "mm"));
}

engine::Routine CompareSizes(std::vector<FileData> files, std::string collection,
                             Promise<std::string> found) {
    for (const FileData& file : files) {
        std::string misfit;
        if (collection == "objects" && LowerCase(file.url).ends_with(".json")) {
            const std::string record(file.data.begin(), file.data.end());
            const ObjectJson product = engine::ReadFlatJson<ObjectJson>(record).value;
            const Promise<File> model = FetchModel(product.low.model3D_id);
            co_await model;
            if (model.Get()) misfit = MisfitOf(ReadModel(*model.Get()), product);
        } else if (collection == "models3d" && LowerCase(file.url).ends_with(".obj")) {
            const Promise<ObjectJsonList> products = FetchProductsOf(file.assetID);
            co_await products;
            const Promise<File> former = FetchModel(file.assetID);
            co_await former;
            const Model model = ReadModel(file.data), old = former.Get() ? ReadModel(*former.Get()) : nullptr;
            for (const auto& product : products.Get()) {
                // Where neither was right, one of them has to be the first.
                if (misfit.empty() && MisfitOf(old, *product).empty()) misfit = MisfitOf(model, *product);
            }
        }
        if (!misfit.empty()) co_return found.Resolve(misfit);
    }
    found.Resolve();
}

// --- A whole product ---

// All that some device may show.
std::set<std::string> TexturesOf(const OptionalText& material) {
    std::set<std::string> names;
    const MaterialLow low = engine::ReadFlatJson<MaterialJson>(material)->low.value_or(MaterialLow{});
    for (const TexturePlatform& files : {low.albedo, low.normal, low.roughness, low.emissor}) {
        if (const TextureQuality* sizes = TextureCompressionLoader::GetTexturePathByPlatform(files))
            names.insert({sizes->low, sizes->medium, sizes->high});
    }
    return names;
}

engine::Routine Check(std::string productId, OptionalText record, Promise<std::string> fault) {
    const ObjectJson product = engine::ReadFlatJson<ObjectJson>(record).value;
    const std::string modelId = product.low.model3D_id;
    if (modelId.empty())
        co_return fault.Resolve(
            About(Localized("UPL_43", "En estas fichas faltan campos, o no son como en el ejemplo:"),
                  productId + ".json: low.model3D_id"));
    const Promise<File> file = FetchModel(modelId);
    co_await file;
    if (!file.Get()) co_return fault.Resolve(NoAnswer());
    const Model model = ReadModel(*file.Get());
    if (!model)
        co_return fault.Resolve(
            About(Localized("UPL_39", "Falta el modelo 3D que nombra la ficha del producto. Súbelo primero:"),
                  modelId));
    const std::string misfit = MisfitOf(model, product);
    if (!misfit.empty()) co_return fault.Resolve(misfit);

    for (const std::string& materialId : product.low.materials_ids) {
        if (materialId.empty()) continue;
        const Promise<OptionalText> material = FetchMaterial(materialId);
        co_await material;
        if (material.Get().IsAbsent()) co_return fault.Resolve(NoAnswer());
        if (material.Get().empty())
            co_return fault.Resolve(About(
                Localized("UPL_45", "Falta un material que nombra la ficha del producto. Súbelo primero:"),
                materialId));
        for (const std::string& name : TexturesOf(material.Get())) {
            const Promise<File> texture = FetchTexture(materialId, name);
            co_await texture;
            if (!texture.Get()) co_return fault.Resolve(NoAnswer());
            if (!PVRImage::ToTexture(*texture.Get(), false))
                co_return fault.Resolve(About(
                    Localized("UPL_47", "Falta una textura de un material del producto. Súbela primero:"),
                    materialId + ": " + name));
        }
    }
    fault.Resolve();
}

}  // namespace

engine::Promise<std::string> FindFault(const std::string& productId, const OptionalText& record) {
    const Promise<std::string> fault;
    engine::Routines::Start(Check(productId, record, fault));
    return fault;
}

engine::Promise<std::string> FindMisfit(const std::vector<FileData>& files, const std::string& collection) {
    const Promise<std::string> found;
    engine::Routines::Start(CompareSizes(files, collection, found));
    return found;
}

}  // namespace app
