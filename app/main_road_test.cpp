// What most people do, from the sign-in to the purchase, with a service that says no more than it must.
// Signing in and keeping homes also with a web page in place of any one of its answers.
#include <gtest/gtest.h>

#include <fstream>

#include "app/application.h"
#include "app/catalogue/assets/asset_resource_handler.h"
#include "app/commands/job_manager.h"
#include "app/commands/location_installation_job_command.h"
#include "app/commands/objects/object_3d_installation_job_command.h"
#include "app/commerce/buy_cart.h"
#include "app/commerce/buy_cart_ui_element.h"
#include "app/core/session.h"
#include "app/home/current_project.h"
#include "app/home/world_manager.h"
#include "app/net/test_client.h"
#include "app/net/test_plain_service.h"
#include "app/profile/purchase_asset_data.h"
#include "app/projects/test_other_window.h"
#include "app/purchase/global_payment_platform.h"
#include "app/render/render_manager.h"
#include "app/render/scene_data_builder.h"
#include "app/ui/loading.h"
#include "app/ui/pages/complete_panel_manager.h"
#include "engine/object/scene.h"
#include "engine/ui/control.h"
#include "headless/robot.h"

namespace app {
namespace {

using engine::Promise;

// A shop's provider, which takes the money and stores the purchase.
class Cashier final : public PaymentServiceProvider {
public:
    // The steps before the purchase succeed at once; the token's text does not matter, as
    // LaunchDropIn() ignores it.
    Promise<std::string> GetClientToken(const std::string&) override {
        return Promise<std::string>::Resolved("token");
    }
    Promise<> LaunchDropIn(const std::string&, const std::string&) override { return Promise<>::Resolved(); }
    Promise<> SendPaymentMethod() override { return Promise<>::Resolved(); }
    Promise<> CreateTransaction(const std::vector<BuyCartItemsToBudget>&) override {
        // The callbacks capture copies of this promise, and settling one settles what the caller
        // was given. A purchase that cannot be stored thus arrives as a failed payment.
        const Promise<> stored;
        const engine::Http::Fields purchase{{"name", "Compra"}, {"type", PurchaseAssetData::TYPE}};
        ServerEndpointCall::Start(
            ChangeOfAsset("", purchase), [stored](const engine::Bytes&) { stored.Resolve(); },
            [stored](const std::string& reason) { stored.Reject(reason); });
        return stored;
    }
};

// Runs a whole application against a real server on this machine, with a robot that taps and
// types. Each stretch of the road is a method that can be repeated. Serve() stands between
// application and server and can put a web page in place of one answer, while a second window
// looks at what was really stored.
class MainRoad : public testing::Test {
protected:
    MainRoad() {
        options.data = folder.path / "cloud";
        options.passwordPasses = 1;
        options.renderer = folder.path / "renderer";
        std::ofstream(options.renderer)
            << "#!/bin/bash\n"
               "picture=$(sed 's/.*\"picture\":\"\\([^\"]*\\).*/\\1/' $5/order.json)\n"
               "cp $4/accounts/renders/cocina.jpg \"$5/$picture\"\n";
        std::filesystem::permissions(options.renderer, std::filesystem::perms::owner_all);
        cloud.emplace(options);
        // Start() gives the port, from which the address is made.
        address = "http://127.0.0.1:" + std::to_string(cloud->Start());
        service.emplace(address);
    }

    // --- The road. Each stretch can be taken again ---

    void SignIn() {
        // The robot works on the application and has to go before it.
        user.reset();
        application.reset();
        // A credential left from an earlier round would spare the robot the sign-in that is to be
        // tested.
        Session::CleanCredential();
        application = std::make_unique<headless::Application>();  // a device where nobody was before
        application->network.home = address;
        application->network.intercept = [this](const auto& request) { return Serve(request); };
        Start();
        // Made once and kept over repeated sign-ins, as it stands for somebody else's view of the
        // same account.
        if (!other) other.emplace(address);
        GlobalPaymentPlatform::Instance().IntegrateWith(std::make_shared<Cashier>());
        user = std::make_unique<headless::Robot>(*application);
        // Nothing to do but wait, and answer notices, until the form is there.
        Insist([] {}, [this] { return user->CanUse("Entrar"); });
        const auto enter = [this] {
            user->Type("E-mail", options.demoEmail);
            user->Type("Contraseña", options.demoPassword);
            user->Tap("Entrar");
        };
        Insist(enter, [this] { return user->CanUse("Empezar"); });
    }

    void KeepAHome() {
        // The numbers behind the checks: the home is saved with one room, then with two under the
        // same name. A third room goes into the copy, so the first project must still have two.
        const std::string name = BeginAHome(), copy = name + " b";
        Build();
        Save(name);
        Build();
        Save(name);
        Build();
        Save(copy, "Guardar como");
        EXPECT_EQ(StoredRooms(name), 2u);
        EXPECT_EQ(StoredRooms(copy), 3u);

        GoTo("Mis proyectos", "Abrir " + name);
        // Two rooms show that the project itself was opened, and not the copy with three that was
        // on screen before.
        Insist([&] { Press("Abrir " + name); }, [this] { return IsInEditor() && Rooms() == 2; });
        for (const std::string& one : {name, copy}) {
            GoTo("Mis proyectos", "Borrar " + one);
            Delete(one);
            // Asked of the service, since a list on screen could have dropped the entry without
            // anything being deleted.
            EXPECT_EQ(StoredRooms(one), 0u);
        }
    }

    void TakeAPhotograph() {
        const std::string home = BeginAHome(), name = "Foto de " + home;
        Build();
        Save(home);
        const auto order = [&] {
            RenderManager::MakeRender({.name = name, .resolution = {720, 720}, .samplingLevel = 50});
        };
        const auto isOrdered = [&] {
            // Exactly one: an order that was repeated although the first had gone through would be
            // stored twice and never pass.
            return !Errand::IsAnyUnderway() && Stored(WebApi::m_renderButtons, name) == 1;
        };
        Insist(order, isOrdered);
        GoTo("Mis imágenes", "Abrir " + name);
        Insist([&] { Press("Abrir " + name); }, [this] { return user->CanUse("Descargar"); });
        // Closes the opened picture, so that the list with its delete button can be used again.
        user->PressKey("Escape");
        application->Seconds(0.5);
        Delete(name);
        EXPECT_EQ(Stored(WebApi::m_renderButtons, name), 0);
    }

    void Buy() {
        BeginAHome();
        Build();
        float place = 1;
        for (const char* id : {"sofa-alba-azul", "butaca-lino-azul", "silla-ribera-azul"}) {
            // The three pieces stand at x = 1, 2 and 3.
            JobManager::Instance()->AddJob(std::make_shared<Object3dInstallationJobCommand>(
                engine::Vector3{place++, 0, 1.5f}, AssetResourceHandler::GetObjectJson(id)));
        }
        const auto havePrices = [] {
            // A line without its price is still waiting, so all three must have one above zero
            // before the road goes on to payment.
            const auto lines = BuyCart::Instance().Lines();
            return lines.size() == 3 && std::all_of(lines.begin(), lines.end(),
                                                    [](const auto& line) { return line.currentPrice > 0; });
        };
        Insist([] { BuyCart::Instance().AskForPrices(); }, havePrices);

        // Earlier rounds have left their purchases, so the check is for one more, not for a fixed
        // number.
        const int before = Stored(PurchaseAssetData::TYPE);
        CompletePanelManager::Instance()->OpenPanel(CompletePanelType::Payment, true,
                                                    {BuyCart::Instance().Lines()});
        // One step forward, whichever page is showing: before the address form it presses on, at
        // the form it fills it in first.
        const auto goOn = [this] {
            if (!user->CanUse("Apellidos")) return Press("Continuar");
            FillInAddress();
            user->Tap("Continuar");  // below the form: they scroll there
        };
        // The first call leads to the form, or past it if there is none to fill in; the second
        // leads on to the pay button.
        Insist(goOn, [this] { return user->CanUse("Apellidos") || !PayButton().empty(); });
        Insist(goOn, [this] { return !PayButton().empty(); });
        Insist([this] { Press(PayButton()); }, [this] { return user->Sees("¡Compra realizada!"); });
        // A payment tried again after a notice must not be stored twice.
        EXPECT_EQ(Stored(PurchaseAssetData::TYPE), before + 1);
        Insist([this] { Press("Cerrar"); }, [this] { return IsInEditor(); });
    }

    // Repeats the stretch with the first answer replaced, then the second, and so on. With three
    // answers in a stretch, rounds 0, 1 and 2 replace one each. In round 3 the counter falls from
    // 3 to 0 without a page being sent, so it is not negative afterwards and the loop ends.
    void WithAPageInPlaceOfEachAnswer(const std::function<void()>& stretch) {
        for (int answer = 0; !HasFailure(); ++answer) {
            untilPage = answer;
            stretch();
            if (std::exchange(untilPage, -1) >= 0) break;  // there are no more
            EXPECT_FALSE(HasFailure()) << "after a page in place of the answer to " << replaced;
        }
    }

    // --- How people walk ---

    // They answer what they are told, and try again where nothing comes of it.
    void Insist(const std::function<void()>& act, const std::function<bool()>& isDone) {
        // The button of a notice that can be used now, or null when none is showing.
        const auto notice = [this]() -> const char* {
            for (const char* button : {"Reintentar", "Aceptar", "Volver al pago"}) {
                if (user->CanUse(button)) return button;
            }
            return nullptr;
        };
        // Acts up to six times. After each act it waits for a notice or for success, taps every
        // notice away and then sees whether the goal is reached; if not, it acts again.
        for (int tries = 0; tries < 6; ++tries) {
            act();
            for (;;) {
                application->Seconds(0.5);  // what slides in is there
                // Success does not count while the loading screen still covers the page, as the
                // next tap would not get through.
                application->Until([&] { return notice() || (isDone() && !Loading::isCovering); }, 20);
                if (!notice()) break;
                // The plain run expects this to stay zero; in the others, notices are part of the
                // way.
                ++notices;
                user->Tap(notice());
            }
            if (isDone()) return;
        }
        user->Tap("What comes next");  // throws, and names what can be used instead
    }
    bool IsInEditor() const { return user->CanUse("Menú"); }
    void Press(const std::string& button) {
        // A missing button is passed over. That lets one sequence of presses serve from whatever
        // page the robot happens to be on.
        if (user->CanUse(button)) user->Tap(button);
        application->Seconds(0.5);
    }
    void Choose(const char* entry) {
        Press("Menú");
        Press(entry);
    }
    // A page of the start screen, until it shows that.
    void GoTo(const char* page, const std::string& what) {
        // From the editor it goes back to the start screen, refusing to save if asked, and from
        // there to the page. Presses that do not apply are skipped.
        const auto go = [&] {
            if (IsInEditor()) Choose("Abrir proyecto");
            Press("No guardar");
            Press("Nuevo proyecto");
            Press(page);
        };
        Insist(go, [&] { return user->CanUse(what); });
    }
    std::string BeginAHome() {
        GoTo("Nuevo proyecto", "Empezar");
        user->Tap("Empezar");
        application->Seconds(0.5);
        // A new number each time keeps the homes of repeated rounds apart, as they share one
        // account.
        return "Casa " + std::to_string(++homes);
    }
    void Build() {
        // Counted before building and captured by value: the goal stays one room more than at the
        // start, however often it is tried. The count also chooses the outline.
        const size_t rooms = Rooms();
        const auto build = [=] { LocationInstallationJobCommand::CreateLocationFromData(Outline(rooms)); };
        Insist(build, [=] { return Rooms() == rooms + 1; });
    }
    void Save(const std::string& name, const char* entry = "Guardar") {
        const auto save = [&] {
            // The given entry is used on the first try; later ones go through the plain "Guardar".
            Choose(std::exchange(entry, "Guardar"));
            // The name is asked for where the project has none yet, or where it is saved under
            // another.
            if (!user->CanUse("Nombre del proyecto")) return;  // it has one
            user->Type("Nombre del proyecto", name);
            user->Tap("Guardar");
        };
        Insist(save, [] { return !CurrentProject::Instance().projectHasChanges; });
        // That the application sees no more changes is its own word; here the service has to have
        // the rooms too.
        EXPECT_EQ(StoredRooms(name), Rooms());
    }
    void Delete(const std::string& name) {
        const auto remove = [&] {
            Press("Borrar " + name);
            Press("Borrar");
        };
        // Both parts are needed: on some other page the entry would be absent as well, without
        // having been deleted.
        Insist(remove, [&] { return user->CanUse("Nuevo proyecto") && !user->CanUse("Abrir " + name); });
    }
    void FillInAddress() {
        user->Type("Nombre", "Ana");
        user->Type("Apellidos", "Ríos");
        user->Type("Teléfono", "600 123 456");
        user->Type("Dirección", "C/ Mayor, 3");
        user->Type("Código postal", "28013");
        user->Type("Ciudad", "Madrid");
        user->Choose("Provincia", "Madrid");
    }
    // Looked up by how it begins, since the rest of its label is not known here. Empty while no
    // such button can be used.
    std::string PayButton() const {
        for (const auto* control : engine::Scene::FindAll<engine::Control>()) {
            if (control->Name().starts_with("Pagar ") && user->CanUse(control->Name()))
                return control->Name();
        }
        return {};
    }

    // --- What there is ---

    static size_t Rooms() {
        return static_cast<size_t>(WorldManager::Instance()->hierarchyIterator->GetLocationCount());
    }
    size_t StoredRooms(const std::string& name) {
        size_t rooms = 0;
        // Adds up all projects of that name, so a home of two rooms that was stored twice gives
        // four and is noticed. Nothing stored gives zero.
        for (const Project& project : other->Projects())
            rooms += project.name == name ? project.rooms.count() : 0;
        return rooms;
    }
    int Stored(const std::string& type, const std::string& name = "") {
        const auto list = other->Ask(engine::Http::Get(ApiAddress("assets?typeFilter=" + type)));
        int count = 0;
        // Without a name every record of the type counts. Otherwise its title is compared, or its
        // name where it has no title.
        for (const auto& record : engine::ParseJson(TextOf(list)).value)
            count += name.empty() || record.value("title", record.value("name", "")) == name;
        return count;
    }

    // Passes requests on to the service and counts untilPage down as it does. At zero the page is
    // sent instead, and the counter turns negative. The same request gets the page once more when
    // it comes again, so a single silent retry is not enough; isOver then ends it.
    std::optional<engine::HttpAnswer> Serve(const engine::HttpRequest& request) {
        const std::string asked = request.verb + " " + request.url;
        const bool isRepeated = untilPage < 0 && asked == replaced && !std::exchange(isOver, true);
        if (!isRepeated && (untilPage < 0 || untilPage-- > 0)) {
            // A request that gets the page does not come this far, so the service has not carried
            // it out.
            const engine::HttpAnswer answer = service->Answer(request);
            return request.url.ends_with("/appSetting") ? WithProvider(answer) : answer;
        }
        if (!isRepeated) isOver = false;
        replaced = asked;
        // The status claims success; the body alone shows that this is no answer of the service.
        return TestNetwork::Answer(200, "<!doctype html><html>Volvemos enseguida</html>");
    }
    // The demo's own settings say that nobody takes payments.
    static engine::HttpAnswer WithProvider(engine::HttpAnswer answer) {
        const std::string settings(answer.body.begin(), answer.body.end());
        const std::regex provider("(\"paymentServiceType\": *)0");
        // $01 is the first group and the last 1 a plain digit, so the 0 after the setting's name
        // becomes 1. Written as $11 it would mean group eleven.
        const std::string changed = std::regex_replace(settings, provider, "$011");
        answer.body.assign(changed.begin(), changed.end());
        return answer;
    }
    // The page comes after so many answers, also when the same is asked for once more; negative: never
    // (again).
    int untilPage = -1;
    // False from the moment a page is sent until its request has had the second one.
    bool isOver = true;
    std::string replaced;
    int notices = 0, homes = 0;

    // Members are destroyed from the last to the first: the robot before its application, and the
    // server before the folder it keeps its data in.
    headless::TestFolder folder;
    cloud::Options options;
    std::optional<cloud::Server> cloud;
    std::string address;
    std::optional<PlainService> service;
    std::optional<OtherWindow> other;
    std::unique_ptr<headless::Application> application;
    std::unique_ptr<headless::Robot> user;
};

TEST_F(MainRoad, PassesAServiceThatSaysNoMoreThanItMust) {
    SignIn();
    KeepAHome();
    TakeAPhotograph();
    Buy();
    // Notices are answered without complaint along the way, so without this check the plain road
    // could be full of them.
    EXPECT_EQ(notices, 0) << "nobody had to be told anything";
}

TEST_F(MainRoad, AWebPageKeepsNobodyOut) {
    // The sign-in is itself the stretch here, and begins each time with a new application and no
    // credential.
    WithAPageInPlaceOfEachAnswer([this] { SignIn(); });
}

TEST_F(MainRoad, AWebPageLosesNoHome) {
    SignIn();
    // Signed in beforehand, so that the counting starts with the answers about homes.
    WithAPageInPlaceOfEachAnswer([this] { KeepAHome(); });
}

TEST_F(MainRoad, AWebPageLosesNoPhotograph) {
    SignIn();
    WithAPageInPlaceOfEachAnswer([this] { TakeAPhotograph(); });
}

TEST_F(MainRoad, AWebPageLosesNoPurchase) {
    SignIn();
    // Each round has to end with exactly one more purchase, whichever answer was lost.
    WithAPageInPlaceOfEachAnswer([this] { Buy(); });
}

}  // namespace
}  // namespace app
