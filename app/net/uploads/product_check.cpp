/*
 * Finds what would keep a product from being shown, either before it is published or before files
 * are uploaded. The two FindFault functions start coroutines that await the service's answers one
 * after another and let a CatalogueCheck gather the results. It keeps two apart: faults, which the
 * user has to correct, and isSure, which turns false when a question got no answer. A fault
 * outranks missing answers, and an empty text is given only when there are neither.
 */
#include "app/net/uploads/product_check.h"

#include <algorithm>
#include <set>
#include <utility>

#include "app/catalogue/assets/model_reader.h"
#include "app/catalogue/assets/pvr_image.h"
#include "app/catalogue/assets/texture_compression_loader.h"
#include "app/catalogue/records/material_json.h"
#include "app/catalogue/records/model3d_json.h"
#include "app/catalogue/records/objects_from_json.h"
#include "app/core/texts/length.h"
#include "app/core/texts/localization_helper.h"
#include "app/core/texts/lower_case.h"
#include "app/net/uploads/record_form.h"
#include "app/net/web_api.h"
#include "engine/io/record_json.h"
#include "engine/time/routine.h"
#include "engine/ui/label.h"

namespace app {
namespace {

using engine::OptionalText;
using engine::Promise;
using File = std::optional<engine::Bytes>;  // empty when there is none, nothing when nobody knows
using Files = std::vector<FileData>;
using Model = engine::Shared<engine::Mesh>;

std::string About(const std::string& text, const std::string& what) {
    return text + "\n" + engine::Literal(what);
}

std::string Lacking(const std::string& recordId, const std::string& field) {
    return About(Localized("UPL_43", "En estas fichas faltan campos, o no son como en el ejemplo:"),
                 recordId + ".json: " + field);
}

// It can't be uploaded for that record, however often people try.
std::string Misnamed(const std::string& recordId, const std::string& file) {
    return About(Localized("UPL_50",
                           "El nombre de un archivo empieza por el identificador de su ficha y un punto. "
                           "Cámbialo en el archivo y en la ficha:"),
                 file + " → " + AsOwnFile(file, recordId));
}

// --- What has been uploaded ---

Promise<File> FetchModel(const std::string& modelId) {
    // The callback holds a copy of the promise that is returned, and both stand for the same
    // result. The other Fetch functions work alike.
    const Promise<File> fetched;
    WebApi::Instance()->GetMeshFromId(
        modelId, [fetched](const File& file, const std::string&) { fetched.Resolve(file); });
    return fetched;
}

Promise<File> FetchFile(const std::string& collection, const std::string& id, const std::string& name) {
    const Promise<File> fetched;
    WebApi::Instance()->GetBinaryById(collection, id, name,
                                      [fetched](const File& file) { fetched.Resolve(file); });
    return fetched;
}

Promise<OptionalText> FetchRecord(const std::string& collection, const std::string& id) {
    const Promise<OptionalText> fetched;
    WebApi::Instance()->SearchByID(collection, id,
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
    // With records in millimetres, a model 2.1 long gives 2100 and fits a record that says 2000.
    // The same model in centimetres gives 210000, far beyond 2000 * 8 = 16000. A record in
    // centimetres says 200, and 2100 is beyond 200 * 8 = 1600.
    constexpr float MILLIMETRES = 1000, TEN_TIMES = 8;  // or almost: records have round numbers
    // A model that couldn't be read is no misfit: ModelIn reports it where that matters.
    if (!model) return {};
    const engine::Vector3 size = model->LocalBounds().Size();
    // Only the longest sides are compared, so it doesn't matter which axis the model lies along.
    const float longest = std::max({size.x, size.y, size.z}) * MILLIMETRES;
    const float said = std::max({product.GetLength(), product.GetHeight(), product.GetWidth()});
    // A record without sizes has nothing to contradict. Exactly eight times counts as a misfit
    // already.
    if (said == 0 || (longest < said * TEN_TIMES && said < longest * TEN_TIMES)) return {};
    return About(
        Localized("UPL_46",
                  "El modelo no mide lo que dice la ficha del producto. Corrige uno de los dos: el modelo va "
                  "en metros, y la ficha, en milímetros:"),
        Localized("UPL_23", "Modelo 3D") + ": " + SizeOf(size.x, size.y, size.z, "m") + "\n" +
            Localized("UPL_25", "Ficha del producto") + ": " +
            SizeOf(product.GetLength(), product.GetHeight(), product.GetWidth(), "mm"));
}

// --- What records name ---

// All that some device may show.
std::set<std::string> TexturesOf(const OptionalText& material) {
    // A set, so that a file named for several qualities or purposes is fetched once.
    std::set<std::string> names;
    const MaterialLow low = engine::ReadFlatJson<MaterialJson>(material)->low.value_or(MaterialLow{});
    for (const TexturePlatform& files : {low.albedo, low.normal, low.roughness, low.emissor}) {
        if (const TextureQuality* sizes = TextureCompressionLoader::GetTexturePathByPlatform(files))
            names.insert({sizes->low, sizes->medium, sizes->high});
    }
    return names;
}

// Looks for what records name in the catalogue as it will be once these files have come.
class CatalogueCheck {
public:
    explicit CatalogueCheck(const Files& files = {}) {
        // The paths are later looked up as id, slash and file name, so what is being uploaded
        // counts as present. Without files, everything has to be in the catalogue already.
        for (const FileData& file : files) coming.insert(file.url);
    }

    // Callers show the first one only, so the order of the checks decides what the user reads.
    std::vector<std::string> faults;  // texts for the user
    bool isSure = true;               // the service has answered every question

    // Some retailers are asked for the prices of many products at once, with commas between their ids. Others
    // aren't, so what exists may still be published.
    void CheckId(const std::string& id) {
        if (id.find(',') == id.npos) return;
        Add(About(
            Localized("UPL_53",
                      "El identificador de un producto no puede llevar comas: la tienda no encontraría su "
                      "precio. Quítalas del nombre de los archivos y de la ficha:"),
            id));
    }

    // The arguments are taken by value, as in the other routines here, because a coroutine goes on
    // after its caller's temporaries are gone. Models are the one collection without a thumbnail.
    engine::Routine CheckRecord(std::string collection, std::string id, OptionalText record) {
        if (collection == "objects") co_await CheckProduct(id, record);
        if (collection == "materials") co_await CheckTextures(id, record);
        if (collection == "models3d") co_await CheckModel(id, record);
        if (collection != "models3d") co_await CheckThumbnail(collection, id, record);
    }

    // A product needs none, but whoever names one wants it to be seen.
    engine::Routine CheckTurntable(std::string id, OptionalText record) {
        const std::string name = engine::ReadFlatJson<ObjectJson>(record)->turntable;
        // A file with a proper name can still be uploaded afterwards, so its absence is no fault.
        if (name.empty() || IsOwnFile(name, id)) co_return;
        const Promise<File> file = FetchFile("objects", id, name);
        co_await file;
        // Only a certain absence counts. Without an answer this passes and leaves isSure alone, as
        // the product can be shown without the file.
        if (file.Get() && file.Get()->empty()) Add(Misnamed(id, name));
    }

    // A new model has to fit the products that have it, unless the old one didn't: one of both has to be the
    // first.
    engine::Routine CompareWithProducts(FileData file) {
        const Promise<ObjectJsonList> products = FetchProductsOf(file.assetID);
        co_await products;
        const Promise<File> former = FetchModel(file.assetID);
        co_await former;
        // Without a former model, or without an answer about it, old is null. MisfitOf then
        // returns an empty text, and the new model is compared with each product.
        const Model model = ReadModel(file.data), old = former.Get() ? ReadModel(*former.Get()) : nullptr;
        for (const auto& product : products.Get()) {
            if (MisfitOf(old, *product).empty()) Add(MisfitOf(model, *product));
        }
    }

private:
    engine::Routine CheckProduct(std::string id, OptionalText record) {
        const ObjectJson product = engine::ReadFlatJson<ObjectJson>(record).value;
        const std::string modelId = product.low.model3D_id;
        // Ends here, as there is no model to fetch or measure. CheckRecord still goes on to the
        // thumbnail.
        if (modelId.empty()) co_return Add(Lacking(id, "low.model3D_id"));
        const Promise<File> file = FetchModel(modelId);
        co_await file;
        const Model model = ModelIn(file.Get(), modelId);
        Add(MisfitOf(model, product));
        for (const std::string& materialId : product.low.materials_ids) {
            // Skips materials found complete before, such as one named twice or shared by several
            // records of the same upload.
            if (!materialId.empty() && !complete.contains(materialId)) co_await CheckMaterial(materialId);
        }
    }

    // What tiles show of the record.
    engine::Routine CheckThumbnail(std::string collection, std::string id, OptionalText record) {
        const std::string name = engine::ReadFlatJson<ObjectJson>(record)->thumbnail;  // of materials, too
        // Products must name a thumbnail, while a material without one is let through by the next
        // line.
        if (name.empty() && collection == "objects") Add(Lacking(id, "thumbnail"));
        if (name.empty() || coming.contains(id + "/" + name)) co_return;
        const Promise<File> file = FetchFile(collection, id, name);
        co_await file;
        // No answer is not the same as no file: this one makes the check unsure, while empty bytes
        // go on to the picture test and become a fault.
        if (!file.Get()) co_return void(isSure = false);
        if (IsPicture(*file.Get())) co_return;
        // A file that can't belong to the record has to be renamed, so asking for its upload would
        // lead nowhere.
        Add(!IsOwnFile(name, id)
                ? Misnamed(id, name)
                : About(Localized("UPL_49", "Falta la miniatura que nombra la ficha. Súbela primero:"),
                        name));
    }

    engine::Routine CheckModel(std::string id, OptionalText record) {
        const std::string name = engine::ReadFlatJson<Model3dJSon>(record)->low;
        if (coming.contains(id + "/" + name)) co_return;
        const Promise<File> file = FetchFile("models3d", id, name);
        co_await file;
        // Called for what it notes in faults and isSure. The model itself isn't needed, as the
        // sizes are compared elsewhere.
        ModelIn(file.Get(), name);
    }

    // Null has two causes: no answer, which only clears isSure, and bytes that hold no readable
    // model, which add a fault. A missing file arrives as empty bytes and so takes the second way.
    Model ModelIn(const File& file, const std::string& name) {
        const Model model = file ? ReadModel(*file) : nullptr;
        if (!file) isSure = false;
        if (file && !model)
            Add(About(
                Localized("UPL_39", "Falta el modelo 3D que nombra la ficha del producto. Súbelo primero:"),
                name));
        return model;
    }

    engine::Routine CheckMaterial(std::string id) {
        const Promise<OptionalText> material = FetchRecord("materials", id);
        co_await material;
        // Absent means that the service didn't answer, and an empty text that it has no such
        // material. The first has to be asked before the second.
        if (material.Get().IsAbsent()) co_return void(isSure = false);
        if (material.Get().empty())
            co_return Add(About(
                Localized("UPL_45", "Falta un material que nombra la ficha del producto. Súbelo primero:"),
                id));
        // CheckTextures returns no verdict, so the number of faults before and after tells whether
        // this material added one. Only one that didn't is skipped next time.
        const size_t before = faults.size();
        co_await CheckTextures(id, material.Get());
        if (faults.size() == before) complete.insert(id);
    }

    engine::Routine CheckTextures(std::string materialId, OptionalText material) {
        for (const std::string& name : TexturesOf(material)) {
            if (coming.contains(materialId + "/" + name)) continue;
            const Promise<File> texture = FetchFile("materials", materialId, name);
            co_await texture;
            // One missing answer ends the loop, since the whole check can't be sure any more.
            // Faulty textures don't end it.
            if (!texture.Get()) co_return void(isSure = false);
            // The file has to decode as a texture; being there isn't enough.
            if (PVRImage::ToTexture(*texture.Get(), false)) continue;
            Add(!IsOwnFile(name, materialId)
                    ? Misnamed(materialId, name)
                    : About(Localized("UPL_47",
                                      "Falta una textura de un material del producto. Súbela primero:"),
                            materialId + ": " + name));
        }
    }

    void Add(const std::string& fault) {
        if (!fault.empty()) faults.push_back(fault);
    }

    std::set<std::string> coming;    // paths
    std::set<std::string> complete;  // materials that needn't be looked at again
};

engine::Routine CheckPublication(std::string id, OptionalText record, Promise<std::string> fault) {
    CatalogueCheck catalogue;
    co_await catalogue.CheckRecord("objects", id, record);
    // A fault found is reported even when other questions stayed open, because trying again
    // wouldn't remove it.
    if (!catalogue.faults.empty()) co_return fault.Resolve(catalogue.faults.front());
    fault.Resolve(
        catalogue.isSure ? "" : Localized("UPL_34", "El producto no se ha publicado. Vuelve a intentarlo."));
}

// Holds the catalogue by reference, so the caller has to keep it alive until this is done, as both
// callers do by awaiting it. The checks of the id and the turntable are made for uploads, not when
// a product is published.
engine::Routine CheckAll(CatalogueCheck& catalogue, std::string collection, std::string id,
                         OptionalText record) {
    if (collection == "objects") catalogue.CheckId(id);
    co_await catalogue.CheckRecord(collection, id, record);
    if (collection == "objects") co_await catalogue.CheckTurntable(id, record);
}

// What people see already is no reason to refuse a record: it may have come for another fault.
engine::Routine DropFormerFaults(CatalogueCheck& catalogue, std::string collection, std::string id) {
    const Promise<OptionalText> former = FetchRecord(collection, id);
    co_await former;
    // Without the former record nobody can tell which faults are new. They are dropped and the
    // check becomes unsure, so the user is asked to try again instead of being blamed.
    if (former.Get().IsAbsent()) {
        catalogue.isSure = false;
        co_return catalogue.faults.clear();
    }
    // Both mean that there is no such record yet, so every fault found stays.
    if (former.Get().empty() || former.Get() == "[]") co_return;
    // Made without the files, so it judges the former record by the catalogue as it is now.
    CatalogueCheck present;
    co_await CheckAll(present, collection, id, former.Get());
    // Faults are matched by their whole text. If the former nube.json lacks a thumbnail too, both
    // texts are equal and the upload isn't refused for it.
    std::erase_if(catalogue.faults, [&present](const std::string& fault) {
        return std::count(present.faults.begin(), present.faults.end(), fault) > 0;
    });
}

engine::Routine CheckUpload(Files files, std::string collection, Promise<std::string> fault) {
    // Knows all the files before the first is checked, so a record may come before its thumbnail
    // in the list.
    CatalogueCheck catalogue(files);
    std::string names;
    for (const FileData& file : files) {
        names += "\n" + file.Name();
        const bool isModel = LowerCase(file.url).ends_with(".obj");
        if (isModel) {
            co_await catalogue.CompareWithProducts(file);
        } else if (IsRecord(file.url)) {
            const std::string record(file.data.begin(), file.data.end());
            co_await CheckAll(catalogue, collection, file.assetID, record);
        } else if (collection == "objects") {
            catalogue.CheckId(file.assetID);  // its record may come later, and would be refused
        }
        // Models are left out, as CompareWithProducts has taken the former model into account
        // itself.
        if (!isModel && !catalogue.faults.empty())
            co_await DropFormerFaults(catalogue, collection, file.assetID);
        // Stops at the first file with a fault left. The list is therefore empty whenever a new
        // file begins, and DropFormerFaults sees the faults of one file only.
        if (!catalogue.faults.empty()) co_return fault.Resolve(catalogue.faults.front());
    }
    if (catalogue.isSure) co_return fault.Resolve();
    // Reached only after the loop has gone through every file, so the names are complete.
    fault.Resolve(Localized("UPL_22", "Estos archivos no se han subido. Vuelve a intentarlo:") +
                  engine::Literal(names));
}

}  // namespace

bool IsPicture(const engine::Bytes& file) {
    // Bytes that decode to a picture without pixels don't count either.
    const auto picture = engine::Texture::FromPicture(file);
    return picture && !picture->Pixels().empty();
}

engine::Promise<std::string> FindFault(const std::string& productId, const OptionalText& record) {
    // The routine keeps its own copy of the promise and resolves it on each of its ways out. The
    // caller gets the other copy, possibly before there is an answer.
    const Promise<std::string> fault;
    engine::Routines::Start(CheckPublication(productId, record, fault));
    return fault;
}

engine::Promise<std::string> FindFault(const std::vector<FileData>& files, const std::string& collection) {
    const Promise<std::string> fault;
    engine::Routines::Start(CheckUpload(files, collection, fault));
    return fault;
}

}  // namespace app
