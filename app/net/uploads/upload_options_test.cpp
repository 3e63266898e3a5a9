/*
 * Drives the upload form by taps and typed text, and checks what the screen says and which bytes
 * reach the server. In UploadTest the fixture answers the requests itself: its flags say what the
 * catalogue holds, and `arrived` keeps the files that were sent, in their order. OwnerTest goes
 * through the same form with a local service behind it, so that what was stored can be read back
 * as people would see it. Steps open and close by tapping their titles, which is why many tests
 * tap the open one before the next.
 */
#include "app/net/uploads/upload_options.h"

#include <fmt/format.h>
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <regex>

#include "app/catalogue/assets/asset_resource_handler.h"
#include "app/catalogue/records/object_json.h"
#include "app/catalogue/test_catalogue.h"
#include "app/core/session.h"
#include "app/interface.h"
#include "app/net/connection_control_management.h"
#include "app/net/uploads/record_form.h"
#include "app/net/web_api.h"
#include "app/selector/test_selector.h"
#include "app/ui/events/popup_events.h"
#include "headless/robot.h"

namespace app {
namespace {

using testing::ElementsAre;
using testing::HasSubstr;

// One triangle, which is enough for a model that can be read. A face that names points which the
// file lacks makes it damaged, as with "silla.obj" further down.
constexpr const char *CHOOSE = "Seleccionar archivos", *MODEL = "v 0 0 0\nv 1 0 0\nv 0 1 0\nf 1 2 3\n";
constexpr const char* UNCONFIRMED =
    "No se ha podido confirmar si el producto está publicado. Vuelve a intentarlo";
// A colour without textures: it names no file, so this record is complete by itself.
constexpr const char* COLOUR =
    R"({"type": "material", "name": "Rojo", "platform": ["home"], "low": {"albedoColor": "#FF0000"}})";

// What designers make of the example that they see.
std::string RecordOf(const std::string& id, const char* collection = "objects") {
    const std::string& example = RecordForm::Of(collection).example;
    // Replaces "nube" in lower case alone: the model's id and the picture's name change, and
    // "Silla Nube" stays. The example of a material has no "nube" in it, so its record names
    // "roble.pvr" whatever the id, and fits "roble" alone.
    return std::regex_replace(example, std::regex("nube"), id);
}

engine::Bytes BytesOf(std::string_view text) {
    return {text.begin(), text.end()};
}

std::string TextOf(const engine::Bytes& bytes) {
    return {bytes.begin(), bytes.end()};
}

std::string PictureIn(engine::Color color) {
    // All of one colour, so that a single pixel tells later which picture is shown.
    return TextOf(engine::Texture::FromColor(color)->EncodePng());
}

// Its longest side is the one that the example says.
std::string ModelAsHighAs(const char* height) {
    // In metres, while records count in millimetres: "0.8" is 800 mm beside the 820 of the
    // example, which is near enough to fit.
    return fmt::format("v 0 0 0\nv 0.05 0 0\nv 0 {} 0\nf 1 2 3\n", height);
}

// A designer with the upload form open, and a server that notes what arrives.
class UploadTest : public testing::Test {
protected:
    UploadTest() {
        ConnectionControlManagement::Instance().SetRequestQueue(queue);
        // From here on the fixture is the server, and its flags can be changed between two taps.
        application.network.intercept = [this](const engine::HttpRequest& request) {
            return std::optional(Answer(request));
        };
        engine::Scene::Create("Core").Add<WebApi>();
        UIEvents::Trigger_PopupOpen(PopupType::MODELER, "Subir", "", {});
        application.Seconds(0.2);
    }

    // Goes from the general to the particular: a later condition overwrites what an earlier one
    // has set, so their order matters. A search in "/api/assets" first gets `published` and then,
    // if nothing is on sale, "[]". What no condition knows is answered with 200 and an empty list.
    engine::HttpAnswer Answer(const engine::HttpRequest& request) {
        engine::HttpAnswer answer;
        answer.outcome = engine::HttpAnswer::Outcome::Answered;
        answer.status = 200;
        const auto asks = [&request](const char* part) {
            return request.url.find(part) != std::string::npos;
        };
        std::string body = "[]";
        // Stands for any id that begins with "sofa", which is why the tests use "silla" or
        // "lampara" for products that don't exist. The thumbnail has to follow the id, since
        // "sofa.png" wouldn't belong to "sofa-alba".
        if (productExists && asks("/sofa"))
            body = std::string(R"({"_id": "sofa", "thumbnail": ")") +
                   (asks("/sofa-alba") ? "sofa-alba" : "sofa") +
                   R"(.png", "low": {"model3D_id": "modelo", "materials_ids": ["lino", "roble"]}})";
        if (request.verb == "GET" && asks("/models3d/")) {
            if (hasModel && !asks("/file")) body = R"({"low": "sofa.obj"})";
            // A model counts as present once its very text has arrived, so a test may upload it
            // and go on without setting `hasModel`.
            if (asks("/file") && (hasModel || Has(model))) body = model;
        }
        // The products that use a model; `ofModel` is empty unless a test is about the sizes of
        // both.
        if (asks("/objects/search")) body = "[" + ofModel + "]";
        if (asks("/brandSettings")) body = R"({"brands": []})";
        if (asks("/appSetting"))
            body = R"({"Sections": [{"sectionName": "Serialization.ZelmoraSettings.BuildSettings"}]})";
        // An upload takes two requests: this one names the file and gets an address, and the next
        // one sends the content there. Refusing the first is how a test makes a file fail by its
        // name.
        if (asks("/upload/")) {
            const std::string form(request.body.begin(), request.body.end());
            answer.status = !refused.empty() && form.find(refused) != form.npos ? 500 : 200;
            body = R"({"fileUrl": "/api/slot"})";
        }
        if (asks("/api/objects/") && asks("/file")) {
            // `picture` is looked for in the address: ".png" finds every PNG, "file=sofa.png" a
            // single one, and "none" nothing at all.
            if (!asks(picture.c_str())) answer.status = 404;
            body = PictureIn(engine::Color::White());
        }
        if (asks("/api/assets")) body = isPublished ? onSale : published;
        if (asks("/api/assets/search") && !isPublished) body = "[]";
        // Counts the orders to publish, not the searches before them, and keeps the last one's
        // form.
        if (asks("/api/assets") && !asks("search")) {
            ++timesPublished;
            order.assign(request.body.begin(), request.body.end());
        }
        if (asks("/api/objects/sofa") && !asks("/file") && !productExists) answer.status = 404;
        // Comes after the 404 and wins over it: a server that fails can't say that a product
        // doesn't exist.
        if (asks("/api/objects/") && !asks("/file") && !knowsProducts) answer.status = 500;
        // Also true of ids that merely begin with "roble", such as "roble-claro" and "roble-eva".
        if (asks("/api/materials/roble")) {
            if (!hasMaterial || (asks("/file") && !hasTexture)) answer.status = 404;
            body = asks("/file") ? TextOf(TestTexture(ETC2_RGB, 4, 1, 0, 8)) : RecordOf("roble", "materials");
        }
        // The second request of an upload. What is noted here is the content, without a name, so
        // tests compare whole files.
        if (asks("/slot")) {
            arrived.emplace_back(request.body.begin(), request.body.end());
            body = "{}";
        }
        answer.body.assign(body.begin(), body.end());
        return answer;
    }

    bool Has(const std::string& file) const { return std::count(arrived.begin(), arrived.end(), file) > 0; }
    void Upload(const std::string& name, const std::string& content) { Upload({{name, BytesOf(content)}}); }
    // The files have to lie ready before the tap, which opens the file browser that takes them.
    void Upload(std::vector<engine::PickedFile> files) {
        application.device.nextPick = std::move(files);
        user.Tap(CHOOSE);
        application.Seconds(3);  // a failed request is sent again
    }

    headless::Application application{MakeInterface};
    // Takes a reference to the application, and so has to be declared after it.
    headless::Robot user{application};
    RequestQueue queue{10, [](RequestQueue::Task task) { engine::Routines::Start(std::move(task)); }};
    bool productExists = false, hasModel = false, hasMaterial = true, hasTexture = true, knowsProducts = true;
    std::string refused;                 // a part of the names of files that don't arrive
    std::string model = MODEL, ofModel;  // its products
    std::string picture = ".png";        // a part of the names of all that products have
    bool isPublished = false;
    std::string onSale = R"([{"productID": "sofa-alba"}])";
    std::string published = "{}";  // what publishing is answered with
    int timesPublished = 0;
    std::string order;
    std::vector<std::string> arrived;
};

// A step is complete when every record has its files and every file its record, even if they come
// in separate selections. The model comes before its record here, and later the picture before the
// product's: each time the message names the record that is still missing, and the form waits.
TEST_F(UploadTest, EachStepFollowsTheOneBeforeItOnceThatIsComplete) {
    const std::string model = RecordOf("sofa", "models3d"), product = RecordOf("sofa");
    Upload("sofa.obj", MODEL);
    EXPECT_TRUE(user.Sees("Los archivos se han subido.") && user.Sees("\nsofa.json"));
    user.Tap("Aceptar");
    EXPECT_FALSE(user.Sees("Archivos subidos")) << "nothing can be placed without its record";
    Upload("sofa.json", model);
    // No missing file is listed any more: the button has kept "sofa.obj" in mind since the first
    // selection.
    EXPECT_FALSE(user.Sees("\nsofa"));
    user.Tap("Aceptar");
    EXPECT_TRUE(user.Sees("Archivos subidos"));
    // The fixture doesn't learn of the model's record by itself, and the product's step will ask
    // for it.
    hasModel = true;
    Upload("rojo.json", COLOUR);
    user.Tap("Aceptar");
    const std::string itsPicture = PictureIn(engine::Color::White());
    Upload("sofa.png", itsPicture);
    EXPECT_TRUE(user.Sees("\nsofa.json"));
    user.Tap("Aceptar");
    Upload("sofa.json", product);
    user.Tap("Aceptar");
    EXPECT_THAT(arrived, ElementsAre(MODEL, model, COLOUR, itsPicture, product));
    // After the last step with files there is nothing left to choose.
    EXPECT_FALSE(user.CanUse(CHOOSE));
}

// Goes through all three steps with files, first cancelling and then replacing. In the last one
// "lampara" is new and "sofa" exists: one that exists is enough for the question to cover the
// whole selection.
TEST_F(UploadTest, WhatExistsIsOnlyReplacedByWhoeverWantsThat) {
    productExists = hasModel = true;
    std::string open = "Modelo 3D";
    for (const auto& [step, files] :
         {std::pair("Modelo 3D", std::vector{std::pair("sofa.obj", std::string(MODEL))}),
          {"Texturas y materiales", {{"roble.json", RecordOf("roble", "materials")}}},
          {"Ficha del producto", {{"lampara.json", RecordOf("lampara")}, {"sofa.json", RecordOf("sofa")}}}}) {
        std::vector<engine::PickedFile> picked;
        std::vector<std::string> contents;
        for (const auto& [name, content] : files) {
            picked.push_back({name, BytesOf(content)});
            contents.push_back(content);
        }
        if (step != open) {
            // Taps the step that is open, which closes it, and remembers the next one in the same
            // line; the second tap opens that.
            user.Tap(std::exchange(open, step));
            user.Tap(step);
        }
        Upload(picked);
        EXPECT_TRUE(user.Sees("Ya hay un objeto con este identificador")) << step;
        EXPECT_TRUE(user.Sees("También cambiarán los proyectos que ya lo usan"));
        user.Tap("Cancelar");
        // Cancelling leaves the server untouched, and the same files can be chosen again right
        // after it.
        EXPECT_THAT(arrived, ElementsAre());

        Upload(picked);
        user.Tap("Sustituir");
        application.Seconds(1);
        // Empties the list as well, so that the next round counts its own files alone.
        EXPECT_EQ(std::exchange(arrived, {}), contents);
        EXPECT_TRUE(user.Sees("Los archivos se han subido."));
        user.Tap("Aceptar");
    }
}

// It would stand in everybody's catalogue, as a grey box.
TEST_F(UploadTest, ARecordComesWithAllThatItNames) {
    const std::string texture = TextOf(TestTexture(ETC2_RGB, 4, 1, 0, 8)),
                      model = RecordOf("sofa", "models3d"), material = RecordOf("roble", "materials"),
                      product = RecordOf("silla");
    // Expects a record to be refused with the name of what is missing, and nothing to be sent. It
    // closes the message, so that the next attempt starts from the form.
    const auto expectRefusal = [this](const std::string& name, const std::string& record,
                                      const char* missing) {
        Upload(name, record);
        EXPECT_TRUE(user.Sees(missing)) << missing;
        EXPECT_THAT(arrived, ElementsAre());
        user.Tap("Aceptar");
    };
    expectRefusal("sofa.json", model, "Súbelo primero:\nsofa.obj");
    Upload({{"sofa.json", BytesOf(model)}, {"sofa.obj", BytesOf(MODEL)}});
    // Chosen with the record first and sent with the model first, as fileDataUpload sorts them.
    EXPECT_THAT(std::exchange(arrived, {}), ElementsAre(MODEL, model)) << "the record is the last";
    user.Tap("Aceptar");

    hasMaterial = hasTexture = false;
    expectRefusal("roble.json", material, "Súbela primero:\nroble: roble.pvr");
    Upload({{"roble.json", BytesOf(material)}, {"roble.pvr", BytesOf(texture)}});
    EXPECT_THAT(std::exchange(arrived, {}), ElementsAre(texture, material));
    user.Tap("Aceptar");

    // What a product needs is added piece by piece: the model, the material, the material's
    // texture and the picture. Each refusal names the next one that is missing, so the order of
    // these lines is that of the checks.
    expectRefusal("silla.json", product, "Súbelo primero:\nsilla");
    hasModel = true;
    expectRefusal("silla.json", product, "Súbelo primero:\nroble");
    hasMaterial = true;
    expectRefusal("silla.json", product, "Súbela primero:\nroble: roble.pvr");
    hasTexture = true;
    // From here on the server has no picture at all, and still the record is taken below, because
    // its picture comes in the same selection.
    picture = "none";
    expectRefusal("silla.json", product, "Súbela primero:\nsilla.png");
    const std::string itsPicture = PictureIn(engine::Color::White());
    Upload({{"silla.json", BytesOf(product)}, {"silla.png", BytesOf(itsPicture)}});
    EXPECT_THAT(std::exchange(arrived, {}), ElementsAre(itsPicture, product));
    user.Tap("Aceptar");
}

TEST_F(UploadTest, AFaultThatCustomersSeeAlreadyIsNoReasonToRefuseARecord) {
    productExists = hasModel = true;
    // The catalogue's record of "sofa" names "roble" already, so the missing texture is no news.
    // The question whether to replace shows that the record has passed.
    hasTexture = false;  // of "roble", which the record names already
    user.Tap("Modelo 3D");
    user.Tap("Ficha del producto");
    Upload("sofa.json", RecordOf("sofa"));
    EXPECT_TRUE(user.Sees("Ya hay un objeto con este identificador"));
    user.Tap("Cancelar");
    hasMaterial = false;
    // Puts "roble-claro" before "roble". The server now lacks both, but the refusal is about the
    // one that this record would add.
    Upload("sofa.json",
           std::regex_replace(RecordOf("sofa"), std::regex("\\[\"roble"), "[\"roble-claro\", \"roble"));
    EXPECT_TRUE(user.Sees("Súbelo primero:\nroble-claro"));
}

TEST_F(UploadTest, NobodyLosesThePictureOfAProductThatTheySee) {
    productExists = hasModel = true;
    user.Tap("Modelo 3D");
    user.Tap("Ficha del producto");
    // A record that exchanges the picture for one with another name; `asBefore` below keeps the
    // old name.
    const std::string record = std::regex_replace(RecordOf("sofa"), std::regex("sofa.png"), "sofa.nueva.png");
    const std::vector<engine::PickedFile> alone{{"sofa.json", BytesOf(record)}},
        asBefore{{"sofa.json", BytesOf(RecordOf("sofa"))}};
    const engine::PickedFile itsPicture{"sofa.nueva.png", BytesOf(PictureIn(engine::Color::White()))};
    // Refused is what would take a picture away: a new name whose file is neither in the catalogue
    // nor in the selection. With the picture beside it, or already stored, the record is taken. In
    // the last case the name stays as it was, so that the record makes nothing worse although the
    // picture is missing.
    const struct {
        const char* inCatalogue;
        std::vector<engine::PickedFile> files;
        bool isTaken;
    } cases[] = {{"file=sofa.png", alone, false},
                 {"file=sofa.png", {alone[0], itsPicture}, true},
                 {"file=sofa.nueva.png", alone, true},
                 {"none", alone, false},
                 {"none", asBefore, true}};  // people see none already
    for (const auto& [inCatalogue, files, isTaken] : cases) {
        picture = inCatalogue;
        Upload(files);
        // A record that is taken leads to the question about replacing, and one that isn't to the
        // refusal; each case expects exactly one of the two.
        EXPECT_EQ(user.Sees("Ya hay un objeto con este identificador"), isTaken) << inCatalogue;
        EXPECT_EQ(user.Sees("Súbela primero:\nsofa.nueva.png"), !isTaken) << inCatalogue;
        user.Tap(isTaken ? "Cancelar" : "Aceptar");
    }
}

// Nobody could ever upload them.
TEST_F(UploadTest, FilesThatBelongToAnotherRecordByTheirNamesAreNamedAnew) {
    hasModel = true;
    const auto with = [](const std::string& record, const char* before, const char* after) {
        return std::regex_replace(record, std::regex(before), after);
    };
    const std::string material = RecordOf("roble-eva", "materials"), product = RecordOf("sofa");
    // A needed field is corrected after the example, so "sofa_v2.obj" should be "sofa.obj". The
    // others follow the pattern of AsOwnFile: "roble-eva_normal.pvr" has the id and a separator in
    // front, "Rojo.png" differs in its capital, and "roble.pvr" doesn't begin with "roble-eva", so
    // its whole name is put behind the id.
    const std::tuple<const char*, std::string, std::string, const char*> cases[] = {
        {"Modelo 3D", "sofa.json", with(RecordOf("sofa", "models3d"), "sofa.obj", "sofa_v2.obj"),
         "low (sofa_v2.obj → sofa.obj)"},
        {"Texturas y materiales", "roble-eva.json", with(material, "roble.pvr", "roble-eva_normal.pvr"),
         "roble-eva_normal.pvr → roble-eva.normal.pvr"},
        {"Texturas y materiales", "roble-eva.json", material, "roble.pvr → roble-eva.roble.pvr"},
        {"Texturas y materiales", "rojo.json", with(COLOUR, "\"name", "\"thumbnail\": \"Rojo.png\", \"name"),
         "Rojo.png → rojo.png"},
        {"Ficha del producto", "sofa.json", with(product, "sofa.png", "foto.png"),
         "thumbnail (foto.png → sofa.png)"},
        {"Ficha del producto", "sofa.json",
         with(product, "\"name", "\"turntable\": \"sofa-360.tar.gz\", \"name"),
         "sofa-360.tar.gz → sofa.360.tar.gz"}};
    std::string open = "Modelo 3D";
    for (const auto& [step, name, record, correction] : cases) {
        if (step != open) {
            user.Tap(std::exchange(open, step));
            user.Tap(step);
        }
        // Materials are uploaded as new ones here, while the product needs "roble" to be there:
        // otherwise that would be missing and not the name be wrong.
        hasMaterial = hasTexture = step == std::string("Ficha del producto");
        Upload(name, record);
        EXPECT_TRUE(user.Sees(correction)) << correction;
        user.Tap("Aceptar");
    }
    // Not one of the records was sent.
    EXPECT_THAT(arrived, ElementsAre());
}

// Whoever publishes again what is on sale already, at the same prices and as their own, is told
// that it is done, without a new order. Typed are 1.299 and 999,90, and the entries say the same
// as "1299.00", "1.299" or a plain number. Another author, another price or no reduced price makes
// it something else, and then people are asked. A missing or empty author is no difference.
TEST_F(UploadTest, WhatIsOnSaleJustAsItIsTypedIsDone) {
    isPublished = productExists = hasModel = true;
    const std::string own = std::to_string(Session::m_userId);
    for (const auto& [entry, isDone] :
         {std::pair(R"("price": "1299.00", "promotionPrice": "999.90")", true),
          {R"("price": "1.299", "promotionPrice": "999,9", "author": "OWN")", true},
          {R"("price": 1299, "promotionPrice": 999.9, "author": OWN)", true},
          {R"("price": "1299", "promotionPrice": "999.90", "author": "")", true},
          {R"("price": "1299", "promotionPrice": "999.90", "author": "x")", false},
          {R"("price": "1299", "promotionPrice": "")", false},
          {R"("price": "1.30", "promotionPrice": "999.90")", false}}) {
        // OWN becomes the number of the user who is signed in, once in quotes and once without
        // them.
        onSale = R"([{"_id": "file", "productID": "sofa-alba", )" +
                 std::regex_replace(entry, std::regex("OWN"), own) + "}]";
        user.Tap("Precio y publicación");
        user.Type("Identificador del producto", "sofa-alba");
        user.Type("Precio", "1.299");
        user.Type("Precio rebajado (opcional)", "999,90");
        user.Tap("Publicar producto");
        application.Seconds(3);
        EXPECT_EQ(user.Sees("Ya hay un objeto con este identificador"), !isDone) << entry;
        EXPECT_EQ(user.Sees("Publicar producto"), !isDone) << entry;
        // A round may end with a message or with the form closed, so everything is closed and
        // opened anew.
        UIEvents::Trigger_PopupKillAll();
        UIEvents::Trigger_PopupOpen(PopupType::MODELER, "Subir", "", {});
        application.Seconds(0.2);
    }
    // In no round was anything ordered, whether the entry was the same or not.
    EXPECT_EQ(timesPublished, 0);
}

// Every obstacle is met once and then removed: empty fields, an unknown product, then its model,
// material, texture and picture, then a product that is on sale already. The form keeps what was
// typed throughout, so that tapping the button again is enough.
TEST_F(UploadTest, OnlyAKnownProductIsPublishedAndOnlyOnce) {
    user.Tap("Modelo 3D");
    user.Tap("Precio y publicación");
    user.Tap("Publicar producto");
    EXPECT_TRUE(user.Sees("Rellena este campo"));
    user.Type("Identificador del producto", "sofa-alba");
    user.Type("Precio", "1.899,50");
    user.Type("Precio rebajado (opcional)", "1.499");
    user.Tap("Publicar producto");
    application.Seconds(3);
    EXPECT_TRUE(user.Sees("Este objeto todavía no se ha subido"));
    user.Tap("Aceptar");

    productExists = true;
    user.Tap("Publicar producto");
    application.Seconds(3);
    // "modelo" is the id that the fixture's record of the product names, not one that was typed.
    EXPECT_TRUE(user.Sees("Falta el modelo 3D que nombra la ficha del producto. Súbelo primero:\nmodelo"));
    user.Tap("Aceptar");

    hasModel = true;
    hasMaterial = false;
    user.Tap("Publicar producto");
    application.Seconds(3);
    EXPECT_TRUE(user.Sees("Falta un material que nombra la ficha del producto. Súbelo primero:\nroble"));
    user.Tap("Aceptar");

    hasMaterial = true;
    hasTexture = false;
    user.Tap("Publicar producto");
    application.Seconds(3);
    EXPECT_TRUE(
        user.Sees("Falta una textura de un material del producto. Súbela primero:\nroble: roble.pvr"));
    user.Tap("Aceptar");

    hasTexture = true;
    picture = "none";
    user.Tap("Publicar producto");
    application.Seconds(3);
    EXPECT_TRUE(user.Sees("Falta la miniatura que nombra la ficha. Súbela primero:\nsofa-alba.png"));
    user.Tap("Aceptar");

    picture = ".png";
    // The entry that is on sale has no price at all, so it can't be the same as what was typed.
    isPublished = true;
    user.Tap("Publicar producto");
    application.Seconds(3);
    EXPECT_TRUE(user.Sees("Ya hay un objeto con este identificador"));
    user.Tap("Aceptar");

    isPublished = false;
    user.Tap("Publicar producto");
    application.Seconds(3);
    // The order is answered with "{}", and a search finds nothing on sale, so nobody can say
    // whether it worked.
    EXPECT_TRUE(user.Sees(UNCONFIRMED));
    user.Tap("Aceptar");
    published = R"({"_id": "file", "fileUrl": "/api/slot"})";
    // The attempt without a confirmation has been counted too.
    timesPublished = 0;
    // No time passes between these taps, so the first order is still under way at the fifth.
    for (int i = 0; i < 5; ++i) user.Tap("Publicar producto");
    application.Seconds(3);
    EXPECT_FALSE(user.Sees("Publicar producto"));
    EXPECT_EQ(timesPublished, 1) << "however impatient people are";
    // "1.899,50" was typed with a point for thousands and a comma for decimals, and goes out as
    // 1899.50; "1.499" goes out as 1499.00.
    EXPECT_THAT(order, HasSubstr("price=1899.50&promotionPrice=1499.00&"));
}

TEST_F(UploadTest, APriceThatCantBeRightIsRefusedWhereItIsTyped) {
    productExists = hasModel = true;
    published = R"({"_id": "file", "fileUrl": "/api/slot"})";
    user.Tap("Precio y publicación");
    user.Type("Identificador del producto", "sofa-alba");
    constexpr const char *WRONG = "Este precio no parece correcto", *TOO_HIGH = "tiene que ser menor";
    // "1,299" could be a bit more than one or more than a thousand, so people are asked to write
    // it clearly. A reduced price has to be below the full one: 100 beside 100 is refused.
    for (const auto& [price, sale, objection] : {std::array{"99999999999", "", WRONG},
                                                 {"0", "", WRONG},
                                                 {"1,299", "", "con un punto para los decimales"},
                                                 {"100", "0.001", WRONG},
                                                 {"100", "100", TOO_HIGH}}) {
        user.Type("Precio", price);
        user.Type("Precio rebajado (opcional)", sale);
        user.Tap("Publicar producto");
        application.Seconds(3);
        // The objection stands in the form itself, and no round gets as far as an order.
        EXPECT_TRUE(user.Sees(objection)) << price << " " << sale;
    }
    EXPECT_EQ(timesPublished, 0);
    user.Type("Precio rebajado (opcional)", "99,50");
    // The objection to the former price is gone as soon as a good one is typed, without another
    // tap on the button.
    EXPECT_FALSE(user.Sees(TOO_HIGH) || user.Sees("Escribe solo números"));
    // A blank counts as nothing, and blanks around an id don't belong to it: " sofa-alba " is
    // found and published.
    user.Type("Identificador del producto", " ");
    user.Tap("Publicar producto");
    EXPECT_TRUE(user.Sees("Rellena este campo"));
    user.Type("Identificador del producto", " sofa-alba ");  // as it was copied
    user.Tap("Publicar producto");
    application.Seconds(3);
    EXPECT_EQ(timesPublished, 1);
}

// The form is higher than this screen of 390 by 480, so its last button and the one that closes it
// have to be brought within reach.
TEST_F(UploadTest, EveryStepIsWithinReachOnALowScreen) {
    application.display.shape = {{390, 480}, {0, 0, 390, 480}, 1};
    application.Seconds(0.2);
    user.Tap("Precio y publicación");
    application.Seconds(0.2);
    user.Tap("Publicar producto");
    EXPECT_TRUE(user.Sees("Rellena este campo"));
    user.Tap("Modelo 3D");
    user.Tap("Cerrar");
    application.Seconds(0.2);
    EXPECT_FALSE(user.Sees("Modelo 3D"));
}

// Opens the steps one after the other without closing any, which pushes the lower ones down. That
// the last button can be used shows that the form has followed.
TEST_F(UploadTest, AStepThatPeopleOpenComesIntoSight) {
    for (const char* step : {"Texturas y materiales", "Ficha del producto", "Precio y publicación"}) {
        user.Tap(step);
        application.Seconds(0.2);
    }
    EXPECT_TRUE(user.CanUse("Publicar producto"));
}

TEST_F(UploadTest, DamagedFilesAreNamedAndNotSent) {
    // "lampara" is faultless and shows that just the damaged files are named, though the whole
    // selection is held back. The others are a record that breaks off, an empty model and a face
    // without its points, listed in the order in which they were chosen.
    Upload({{"lampara.json", BytesOf(RecordOf("lampara", "models3d"))},
            {"lampara.obj", BytesOf(MODEL)},
            {"sofa.json", BytesOf(R"({"type": "object",)")},
            {"mesa.obj", {}},
            {"silla.obj", BytesOf("v 0 0 0\nf 1 2 3\n")}});
    EXPECT_TRUE(user.Sees("\nsofa.json\nmesa.obj\nsilla.obj"));
    EXPECT_FALSE(user.Sees("\nlampara"));
    user.Tap("Aceptar");
    user.Tap("Modelo 3D");
    user.Tap("Texturas y materiales");
    // Their endings belong to this step, so it is what they contain that gives them away.
    Upload({{"roble.pvr", BytesOf("a picture of another kind")}, {"roble.png", BytesOf("a text")}});
    EXPECT_TRUE(user.Sees("\nroble.pvr\nroble.png"));
    user.Tap("Aceptar");
    EXPECT_THAT(arrived, ElementsAre());
    // The refusal comes before the button is turned off, so another choice is possible at once.
    EXPECT_TRUE(user.CanUse(CHOOSE));
}

TEST_F(UploadTest, WrongFieldsOfARecordAreNamed) {
    // "mesa.obj" is a file of "mesa", and the record is that of "sofa".
    Upload("sofa.json", R"({"type": "model3D", "low": "mesa.obj"})");
    EXPECT_TRUE(user.Sees("\nsofa.json: low"));
    user.Tap("Aceptar");
    user.Tap("Modelo 3D");
    user.Tap("Ficha del producto");
    // Wrong in five places: "sofa" is no type, `platform` is a text where a list is needed, a
    // height of 0 isn't above zero, "2 m" is no number, and the model stands under another key.
    // The name, the picture, the width, the one `subType` and the material are fine and must not
    // be listed.
    Upload("sofa.json", R"({"type": "sofa", "name": "Sofá", "platform": "home", "thumbnail": "sofa.png",
        "info": {"dimensions": {"height": 0, "length": "2 m", "width": 900}}, "filters": {"subType": ["objeto"]},
        "low": {"model": "sofa", "materials_ids": ["roble"]}})");
    EXPECT_TRUE(
        user.Sees("\nsofa.json: type, platform, info.dimensions.height, info.dimensions.length, "
                  "low.model3D_id"));
    user.Tap("Aceptar");
    user.Tap("Ficha del producto");
    user.Tap("Texturas y materiales");
    // Has textures for desktop alone. `low` itself is an object and passes, so it is the check of
    // the textures that objects.
    Upload("roble.json", R"({"type": "material", "name": "Roble", "platform": ["home"],
        "low": {"albedo": {"desktop": {"etc2": {"low": "a.pvr", "medium": "a.pvr", "high": "a.pvr"}}}}})");
    EXPECT_TRUE(user.Sees("\nroble.json: low.albedo.android.etc2")) << "it would be white";
    EXPECT_THAT(arrived, ElementsAre());
}

// Some programs write all they know of a model into its record.
TEST_F(UploadTest, ALongRecordKeepsNobodyWaiting) {
    // A list of 30,001 numbers in front of the other fields. The record is walked through part by
    // part to find the names of its files, so the time must not grow out of proportion to its
    // length.
    std::string points = "0";
    for (int i = 0; i < 30'000; ++i) points += ",0";
    const std::string record =
        std::regex_replace(RecordOf("sofa", "models3d"), std::regex("\\{"), "{\"points\": [" + points + "],");
    const auto start = std::chrono::steady_clock::now();
    Upload({{"sofa.obj", BytesOf(MODEL)}, {"sofa.json", BytesOf(record)}});
    EXPECT_LT(std::chrono::steady_clock::now() - start, std::chrono::seconds(10));
    // No name had to change, so the record arrives as it was chosen and isn't written anew.
    EXPECT_THAT(arrived, ElementsAre(MODEL, record));
}

// Nobody sees a stool that is 45 metres high.
TEST_F(UploadTest, AModelOfAnotherSizeThanItsRecordSaysIsRefused) {
    constexpr const char* MISFIT = "El modelo no mide lo que dice la ficha del producto";
    hasModel = productExists = true;
    // The record says 820 mm. 0.8 m is near that; 0.08 is ten times too low, 82 a hundred times
    // too high, and 820 is what millimetres taken for metres would give.
    for (const auto& [height, fits] : {std::pair("0.8", true), std::pair("0.08", false),
                                       std::pair("82", false), std::pair("820", false)}) {
        const auto expect = [&, height = height, fits = fits](const char* when) {
            EXPECT_EQ(user.Sees(MISFIT), !fits) << when << ", " << height << " m";
        };
        // First half of a round: the catalogue has a model that fits and the record of its
        // product, and a new model is to replace the former one.
        model = ModelAsHighAs("0.8");
        ofModel = RecordOf("sofa");
        Upload("sofa.obj", ModelAsHighAs(height));
        expect("when the model comes after the record");
        // The message gives both sizes with their units, so that people see which of the two is
        // wrong.
        if (height == std::string("82"))
            EXPECT_TRUE(user.Sees("Modelo 3D: 0,05 × 82 × 0 m\nFicha del producto: 450 × 820 × 500 mm"));
        if (fits) {
            user.Tap("Sustituir");
            application.Seconds(1);
        }
        user.Tap("Aceptar");
        // Second half: now the model of this height is in the catalogue and the record is the
        // newcomer. The same pairs have to be judged alike from this side.
        model = ModelAsHighAs(height);
        user.Tap("Modelo 3D");
        user.Tap("Ficha del producto");
        Upload("sofa.json", RecordOf("sofa"));
        expect("when the record comes after the model");
        user.Tap(fits ? "Cancelar" : "Aceptar");
        // Goes back to the model's step, where the next round begins.
        user.Tap("Ficha del producto");
        user.Tap("Modelo 3D");
    }
    // The one model that was sent is that of the first round, the only one that fitted; its record
    // was cancelled.
    EXPECT_THAT(arrived, ElementsAre(ModelAsHighAs("0.8")));
    // The last round has left a model of 820 m in the catalogue. It doesn't fit the record any
    // more than the new one of 0.008 m does.
    Upload("sofa.obj", ModelAsHighAs("0.008"));
    EXPECT_FALSE(user.Sees(MISFIT)) << "neither the old one nor the new one fits: the record may be wrong";
}

TEST_F(UploadTest, WhatDoesNotBelongToAStepIsNamedAndNotSent) {
    // ".OBJ" counts as ".obj" and belongs here, so that just "sofa.fbx" is named. Still neither is
    // sent, since a selection goes as a whole or not at all.
    Upload({{"sofa.OBJ", BytesOf(MODEL)}, {"sofa.fbx", BytesOf(MODEL)}});
    EXPECT_TRUE(user.Sees("\nsofa.fbx"));
    EXPECT_FALSE(user.Sees("sofa.OBJ"));
    user.Tap("Aceptar");
    EXPECT_THAT(arrived, ElementsAre());
    EXPECT_FALSE(user.Sees("Archivos subidos"));
}

TEST_F(UploadTest, FilesThatWouldTakeEachOthersPlaceAreNamedAndNotSent) {
    // Both would be stored as "sofa.obj", and the later one would replace the earlier. "silla.obj"
    // has no part in that but waits with them.
    Upload({{"sofa.obj", BytesOf(MODEL)}, {"sofa.OBJ", BytesOf(MODEL)}, {"silla.obj", BytesOf(MODEL)}});
    EXPECT_TRUE(user.Sees("Elige solo uno de ellos:\nsofa.obj, sofa.OBJ"));
    EXPECT_THAT(arrived, ElementsAre());
}

// Nobody would ever learn what it costs. What exists may be corrected all the same.
TEST_F(UploadTest, AProductWithCommasInItsIdIsRefusedUnlessItExists) {
    hasModel = true;
    user.Tap("Modelo 3D");
    user.Tap("Ficha del producto");
    for (const char* id : {"mesa 1,5 m", "sofa 1,5 m"}) {
        // The fixture knows products that begin with "sofa", so the two ids differ in nothing but
        // whether they exist.
        productExists = id == std::string("sofa 1,5 m");
        Upload(id + std::string(".json"), RecordOf(id));
        EXPECT_EQ(user.Sees("no puede llevar comas"), !productExists) << id;
        EXPECT_EQ(user.Sees("Ya hay un objeto con este identificador"), productExists) << id;
        user.Tap(productExists ? "Cancelar" : "Aceptar");
        // The picture alone is judged by the id too, or it would be stored for a product whose
        // record is refused afterwards.
        Upload(id + std::string(".png"), PictureIn(engine::Color::White()));
        EXPECT_EQ(user.Sees("no puede llevar comas"), !productExists) << "nor does its picture come first";
        user.Tap(productExists ? "Cancelar" : "Aceptar");
    }
    EXPECT_THAT(arrived, ElementsAre());
    // Whether the comma matters depends on that answer. Without it the file is reported as not
    // sent, and neither refused for its id nor uploaded.
    knowsProducts = false;  // so that nobody can say whether it exists
    Upload("sofa 1,5 m.json", RecordOf("sofa 1,5 m"));
    application.Seconds(3);  // it is asked twice
    EXPECT_TRUE(user.Sees("no se han subido. Vuelve a intentarlo:\nsofa 1,5 m.json"));
}

TEST_F(UploadTest, WhatHasNotArrivedIsNamedAndCanBeSentAgain) {
    // The server refuses the model alone and would take the record. That the record is named as
    // well, and hasn't arrived, shows that it was held back.
    refused = "sofa.obj";
    const std::string record = RecordOf("sofa", "models3d");
    const std::vector<engine::PickedFile> files{{"sofa.obj", BytesOf(MODEL)}, {"sofa.json", BytesOf(record)}};
    Upload(files);
    EXPECT_TRUE(user.Sees("\nsofa.obj\nsofa.json")) << "a record is worth nothing without its files";
    EXPECT_THAT(arrived, ElementsAre());
    user.Tap("Aceptar");
    // The server takes the model now, and the same selection goes through to its end, the record
    // last.
    refused = "";
    Upload(files);
    EXPECT_THAT(arrived, ElementsAre(MODEL, record));
}

// With a real local cloud.
class OwnerTest : public SelectorTest {
protected:
    void Open(const std::string& step) {
        UIEvents::Trigger_PopupOpen(PopupType::MODELER, "Subir", "", {});
        application->Seconds(0.2);
        // The form opens with this step, and a tap would close it.
        if (step == "Modelo 3D") return;
        user->Tap("Modelo 3D");
        user->Tap(step);
    }
    void Upload(const std::string& step, const std::vector<engine::PickedFile>& files) {
        Open(step);
        application->device.nextPick = files;
        user->Tap(CHOOSE);
        // Either the files have gone and there is a message, or something exists and there is a
        // question. Which one depends on what earlier uploads have left in the service, so both
        // have to be expected.
        WaitFor([this] { return user->CanUse("Aceptar") || user->CanUse("Sustituir"); });
        if (user->CanUse("Sustituir")) user->Tap("Sustituir");
        WaitFor([this] { return user->Sees("Los archivos se han subido."); });
        user->Tap("Aceptar");
        UIEvents::Trigger_PopupKill(PopupType::MODELER);
    }
    // A version of a demo product needs no more than its record.
    void UploadChair(const std::string& id) {
        // The record keeps "silla-ribera" as its model, which is there already. The picture has to
        // carry the new id, or it would count as a file of another product.
        std::string record =
            std::regex_replace(RecordOf("silla-ribera"), std::regex("silla-ribera.png"), id + ".png");
        record = std::regex_replace(record, std::regex("\"roble\""), "\"madera-roble\"");
        Upload("Ficha del producto",
               {{id + ".json", BytesOf(record)}, {id + ".png", BytesOf(PictureIn(engine::Color::White()))}});
    }
    // What people see of a product.
    void ExpectLook(const std::string& id, const char* height, engine::Color color) {
        const auto product = DataProvider::Instance().FindObjectJson(id);
        ASSERT_TRUE(product);
        // Both answers are written into this text, in whichever order they come, so the check
        // looks for parts of it. It has to outlive the callbacks, which hold it by reference;
        // hence the wait below.
        std::string shown;
        AssetResourceHandler::GetModelObject(id, [&](const engine::Shared<engine::Mesh>& mesh) {
            shown += fmt::format("{} ", mesh->LocalBounds().Size().y);
        });
        AssetResourceHandler::GetThumbnail(
            *product, [&](const Thumbnail& thumbnail) { shown += thumbnail->texture->Pixel(0, 0).ToHex(); });
        WaitFor([&] { return shown.size() > 8; });  // both
        EXPECT_THAT(shown, testing::AllOf(HasSubstr(height), HasSubstr(color.ToHex())));
    }
    void SendFromElsewhere(const engine::HttpRequest& request) {
        // A network of its own, without the test's interception: the request goes straight to the
        // service, as if from another page.
        headless::Network network;
        network.home = service.address;
        network.Send(request, [](const auto& answer) { EXPECT_EQ(answer.status, 200); }, {});
        network.Deliver();
    }
    // Leaves the form and the message open, so that the caller can go on from there or close them.
    void Publish(const std::string& id, const std::string& price, const std::string& answer) {
        Open("Precio y publicación");
        user->Type("Identificador del producto", id);
        user->Type("Precio", price);
        user->Tap("Publicar producto");
        WaitFor([this, answer] { return user->Sees(answer); });
    }
};

TEST_F(OwnerTest, WhatTakesTheFormerOnesPlaceIsSeenAtOnce) {
    // Every upload renews the catalogue, and a filter that people have set must survive that.
    DataProvider::Instance().settedBrandsFilters = {"linde"};
    // The example of a product names the material "roble", which has to be there before the stool.
    Upload("Texturas y materiales", {{"roble.json", BytesOf(COLOUR)}});
    EXPECT_THAT(DataProvider::Instance().settedBrandsFilters, ElementsAre("linde"));
    // The first round adds the stool and the second replaces all of it under the same names, with
    // another height, colour and name. Whatever still came from before the second upload would
    // show 0.8 or white.
    for (const auto& [name, height, color] : {std::tuple("Taburete", "0.8", engine::Color::White()),
                                              std::tuple("Taburete alto", "0.9", engine::Color::Black())}) {
        const std::string record = std::regex_replace(RecordOf("taburete"), std::regex("Silla Nube"), name);
        Upload("Modelo 3D", {{"taburete.obj", BytesOf(ModelAsHighAs(height))},
                             {"taburete.json", BytesOf(RecordOf("taburete", "models3d"))}});
        Upload("Ficha del producto",
               {{"taburete.json", BytesOf(record)}, {"taburete.png", BytesOf(PictureIn(color))}});
        EXPECT_EQ(DataProvider::Instance().FindObjectJson("taburete")->name, name);
        ExpectLook("taburete", height, color);
    }
}

TEST_F(OwnerTest, WhoHasSignedOutIsNotAskedAboutTheCatalogue) {
    const auto usual = application->network.intercept;
    application->network.intercept = [&](const engine::HttpRequest& request) {
        const auto answer = usual(request);
        // Signs out as soon as an upload is answered, which is before the catalogue is renewed.
        // The token is empty by then, so nothing is fetched that could fail and be complained
        // about.
        if (request.url.find("/upload/") != request.url.npos) Session::CleanCredential();
        return answer;
    };
    Upload("Texturas y materiales", {{"roble.json", BytesOf(COLOUR)}});
    EXPECT_FALSE(user->Sees("El catálogo no ha llegado completo"));
}

// Services find files by their exact names, and earlier versions have stored them as they were chosen.
TEST_F(OwnerTest, EndingsCountAlikeHoweverTheyAreWritten) {
    // Changes the endings inside a record; the files get theirs from the names under which they
    // are stored or chosen.
    const auto inCapitals = [](std::string record) {
        record = std::regex_replace(record, std::regex("[.]png"), ".PNG");
        return std::regex_replace(record, std::regex("[.]obj"), ".OBJ");
    };
    // Goes past the form and its plain endings, which is how names in capitals get into the
    // service here.
    const auto store = [this](const std::string& collection, const std::string& path,
                              const std::string& file) {
        bool isStored = false;
        WebApi::Instance()->UploadBucketAssets(path, BytesOf(file), collection,
                                               [&isStored](bool isDone) { isStored = isDone; });
        WaitFor([&isStored] { return isStored; });
    };
    Upload("Texturas y materiales", {{"roble.json", BytesOf(COLOUR)}});
    // "mesa" is in the catalogue with capitals before the loop begins and "taburete" isn't there
    // at all, so the same uploads meet a name that has to be kept and one that is made plain.
    store("models3d", "mesa/mesa.OBJ", ModelAsHighAs("0.8"));
    store("models3d", "mesa/mesa.json", inCapitals(RecordOf("mesa", "models3d")));
    store("objects", "mesa/mesa.PNG", PictureIn(engine::Color::White()));
    store("objects", "mesa/mesa.json", inCapitals(RecordOf("mesa")));
    for (const std::string id : {"mesa", "taburete"}) {
        const engine::Bytes model = BytesOf(RecordOf(id, "models3d")), product = BytesOf(RecordOf(id)),
                            white = BytesOf(PictureIn(engine::Color::White())),
                            black = BytesOf(PictureIn(engine::Color::Black()));
        // The endings are deliberately mixed, and each file comes in a selection of its own, so
        // every name has to be settled by what the catalogue says and not by its neighbours.
        Upload("Modelo 3D", {{id + ".OBJ", BytesOf(ModelAsHighAs("0.8"))}});
        Upload("Modelo 3D", {{id + ".JSON", model}});
        Upload("Ficha del producto", {{id + ".PNG", white}});
        Upload("Ficha del producto", {{id + ".json", product}});
        ExpectLook(id, "0.8", engine::Color::White());
        // Now the endings are in lower case. For "mesa" the new model has to take the place of
        // "mesa.OBJ": stored beside it, it would never be seen, and the height would still be 0.8.
        Upload("Modelo 3D", {{id + ".obj", BytesOf(ModelAsHighAs("0.9"))}});
        Upload("Ficha del producto", {{id + ".png", black}});
        ExpectLook(id, "0.9", engine::Color::Black());
        // The record alone, with its names in capitals: it has to go on finding the files that are
        // there, so the look stays the same.
        Upload("Ficha del producto", {{id + ".json", BytesOf(inCapitals(RecordOf(id)))}});
        ExpectLook(id, "0.9", engine::Color::Black());
    }
}

TEST_F(OwnerTest, APublicationWhoseAnswersGotLostIsDoneByTheNextTry) {
    // A part of the addresses whose answers are to get lost. The interception holds it by
    // reference, so changing it takes effect with the next request; "none" is in no address.
    std::string cut = "none";  // whose answers get lost
    const auto usual = application->network.intercept;
    application->network.intercept = [&](const engine::HttpRequest& request) {
        if (request.url.find(cut) == std::string::npos) return usual(request);
        // The service does receive the request and acts on it, and just the answer is lost. To the
        // page this looks like a broken connection.
        SendFromElsewhere(request);
        return std::optional(TestNetwork::NoConnection());
    };
    // Both are first ordered at 129,50. "silla-ana" is tried again at the same price and
    // "silla-eva" at 119, and each time the last price that was typed has to be the one that is
    // stored.
    for (const auto& [id, price, stored] :
         {std::tuple("silla-ana", "129,50", "129.50"), std::tuple("silla-eva", "119", "119.00")}) {
        UploadChair(id);
        cut = "assets?creation=";
        Publish(id, "129,50", UNCONFIRMED);
        user->Tap("Aceptar");
        // Now the search fails as well, so the page can't find out whether the first order was
        // carried out, and has to say so again.
        cut = "assets/search";
        user->Tap("Publicar producto");
        WaitFor([this] { return user->Sees(UNCONFIRMED); });
        user->Tap("Aceptar");
        UIEvents::Trigger_PopupKill(PopupType::MODELER);

        cut = "none";
        // The form has been closed and opened since, so this try is typed anew and still completes
        // the former one.
        Publish(id, price, "Producto subido");
        user->Tap("Cerrar");
        std::string found;
        WebApi::Instance()->SearchAssets(fmt::format(R"([{{"where": ["productID","==","{}"]}}])", id),
                                         [&found](const std::string& list) { found = list; });
        WaitFor([&found] { return !found.empty(); });
        const engine::Json files = *engine::ParseJson(found);
        // The order that got no answer and the one after it have left one entry between them, not
        // two.
        ASSERT_EQ(files.size(), 1u);
        EXPECT_EQ(files[0].at("price"), stored);

        // After a confirmation another price is a change to what is on sale, and no longer the
        // next try of an unfinished order.
        Publish(id, "99", "Ya hay un objeto con este identificador");  // since that one was answered
        user->Tap("Aceptar");
        UIEvents::Trigger_PopupKill(PopupType::MODELER);
    }
}

TEST_F(OwnerTest, WhoPublishesWhileAnotherPageDoesHearsWhatWhoComesLaterDoes) {
    const auto usual = application->network.intercept;
    application->network.intercept = [&](const engine::HttpRequest& request) {
        if (request.url.find("assets?creation=") != std::string::npos) {
            // Sends another page's order just before this one: the same product, under another
            // `creation` and at 129.50. The search that this page has made before couldn't have
            // found it.
            engine::HttpRequest others = request;
            others.url += "-other";
            const std::string form(request.body.begin(), request.body.end());
            // The pattern begins with a small p, so "promotionPrice=" stays as it is.
            others.body = BytesOf(std::regex_replace(form, std::regex("price=[0-9.]+"), "price=129.50"));
            SendFromElsewhere(others);
        }
        return usual(request);
    };
    UploadChair("silla-ana");
    // Both pages ask for the same price, so the other's order is as good as this one's, and people
    // hear that it is done.
    Publish("silla-ana", "129,50", "Producto subido");
    user->Tap("Cerrar");
    UploadChair("silla-eva");
    // Here the other page has set 129.50 and this one wants 119, so people hear that the product
    // exists, as they would if they had come later.
    Publish("silla-eva", "119", "Ya hay un objeto con este identificador");
}

}  // namespace
}  // namespace app
