// Opening the demo home, and the same twelve times over with 1,000 objects; then what it costs to look at it
// and to walk through it.
#include <chrono>
#include <thread>

#include "app/application.h"
#include "app/frame/walk/fps_drag_and_drop.h"
#include "app/game_manager.h"
#include "app/home/world_manager.h"
#include "app/net/accounts/credentials.h"
#include "app/net/test_client.h"
#include "app/projects/project_file.h"
#include "app/projects/save_and_load_manager.h"
#include "app/projects/scene_entity_data_builder.h"
#include "app/render/render_manager.h"
#include "app/render/scene_data_builder.h"
#include "app/ui/events/camera_events.h"
#include "app/ui/events/popup_events.h"
#include "app/view/cameras/scene_camera_manager.h"
#include "bench/demo_homes.h"
#include "bench/ratios.h"
#include "cloud/server.h"
#include "engine/io/json.h"
#include "headless/application.h"

namespace {

// Runs the app without a screen against a cloud server in the same process, and times opening,
// saving, ordering a picture, idling and walking. Visit signs in once and keeps that session for
// all measurements; it also watches the requests going out, which tells it when a save or an order
// is sent. Work is measured in processor time, while sleeping between frames keeps the pace of a
// screen for whatever goes on beside them. The steps in main build on each other, as each works on
// the home that was opened last.
constexpr int HOMES = 12, ROUNDS = 5, IDLE_FRAMES = 600;
constexpr int QUIET = 30;       // frames without a new object after which the home is complete
constexpr int PATIENCE = 1800;  // frames in which everything has to be sent
constexpr double SCREEN_FRAME = 1.0 / 60, LONGEST_FRAME = 0.1, LONGEST_SENDING_FRAME = 0.05;

struct Opening {
    int objects = 0;
    // The work is the sum over the call to the builder and all frames after it, the quiet ones at
    // the end included; the pauses between frames don't count.
    double longestFrame = 0, work = 0;  // in seconds
};

// A signed-in session. The network calls back into this object by its address, so it must stay in
// place and not be copied or moved while the application runs.
class Visit {
public:
    headless::Application application;

    explicit Visit(const cloud::Options& account, const std::string& address) {
        application.network.home = address;
        application.network.intercept = [this](const engine::HttpRequest& request) { return See(request); };
        bool isReady = false;
        const engine::Object listener;
        app::UIEvents::OnPopupOpen.Add(&listener, [&](app::PopupType popup, auto&, auto&, auto&) {
            // The project selector is taken as the sign that signing in is over.
            isReady = isReady || popup == app::PopupType::PROJECT_SELECTOR;
        });
        // Has to come before Start, which is to find the account already there.
        app::CredentialsData{account.demoEmail, account.demoPassword}.Remember();
        app::Start();
        if (!application.Until([&] { return isReady; }, 60)) throw std::runtime_error("Nobody could sign in");
        application.network.frameWaits = false;
    }

    // From the file until the last object stands, at the pace of a screen.
    Opening Open(const DemoHomes& homes) {
        auto& scene = *app::WorldManager::Instance()->hierarchyIterator;
        // The home opened before is cleared away outside the timing, so its end isn't charged to
        // the new one.
        scene.CleanSceneHierarchy();
        application.Frames(2);
        // A trip through the file format gives the builder records of its own, so that the same
        // homes can be opened again unchanged. This is not timed either.
        const auto project = *app::ReadProjectFile(app::WriteProjectFile(homes.project));
        Opening opening;
        const auto measure = [&](const auto& task) {
            const double start = CpuSeconds();
            task();
            opening.work += CpuSeconds() - start;
            opening.longestFrame = std::max(opening.longestFrame, CpuSeconds() - start);
        };
        measure([&] { builder.BuildSceneEntity(project); });
        // Objects appear over many frames, and nothing tells when the last one has come. So each
        // new one sets the count back, and about half a second without any ends the loop. Before
        // the first object it doesn't end, however long that takes.
        for (int quiet = 0; opening.objects == 0 || quiet < QUIET; ++quiet) {
            // Taken before the frame, so that its work is part of the pause: after 5 ms of work
            // about 12 ms are slept, and after a frame longer than a sixtieth of a second nothing.
            const auto next = std::chrono::steady_clock::now() + std::chrono::duration<double>(SCREEN_FRAME);
            measure([&] { application.Frames(); });
            const int objects = scene.GetAllFloorAssets().Count() + scene.GetAllWallAssets().Count();
            if (objects > opening.objects) quiet = 0;
            opening.objects = objects;
            std::this_thread::sleep_until(next);
        }
        return opening;
    }

    // The longest frame until the home and its readable copy are on their way to the cloud.
    double Save() {
        // The upload is known by the beginning of its body, so this depends on sceneLowJson
        // staying the first field.
        return LongestFrame([] { app::SaveAndLoadManager::Instance().TrySaveSceneNoPopup("Casa", false); },
                            [](std::string_view body) { return body.starts_with(R"({"sceneLowJson":)"); });
    }
    // The same until the render service gets it, packed.
    double Order() {
        // Gzip data begins with these two bytes, which tells the packed home from the order
        // itself, sent as JSON.
        return LongestFrame(
            [] {
                app::RenderManager::MakeRender({.name = "Casa", .resolution = {1280, 720}});
            },
            [](std::string_view body) { return body.starts_with("\x1f\x8b"); });
    }

private:
    // Answers in place of the render service, which would begin to paint.
    std::optional<engine::HttpAnswer> See(const engine::HttpRequest& request) {
        const std::string_view body(reinterpret_cast<const char*>(request.body.data()), request.body.size());
        // Once true it stays so until LongestFrame resets it, since other requests may follow
        // within the same frame. Before the first wait isAwaited is empty, and calling it would
        // throw.
        isSent = isSent || (isAwaited && isAwaited(body));
        const auto isAbout = [&](const char* part) { return request.url.find(part) != std::string::npos; };
        // The packed home arrives here because the answer to the order, below, names this address
        // for it.
        if (isAbout("/packed-home") || isAbout("/render?")) return app::TestNetwork::Answer(200, "{}");
        // No answer from here lets the request go on to the server.
        if (!isAbout("/jobs?")) return std::nullopt;
        const engine::Json order = engine::ParseJson(body).value;
        // Repeats the name and the first picture of the order, under the id "1", as if the job had
        // been accepted.
        return app::TestNetwork::Answer(200, engine::ToText({{"_id", "1"},
                                                             {"name", order["name"]},
                                                             {"fileUrl", "/packed-home"},
                                                             {"renders", {{"1", order["renders"][0]}}}}));
    }

    // At the pace of a screen, until what is waited for is sent.
    double LongestFrame(const std::function<void()>& begin, std::function<bool(std::string_view body)> isIt) {
        // Both are set before the task begins, as it may send its request at once; set later, they
        // would miss it.
        isAwaited = std::move(isIt);
        isSent = false;
        double longest = 0;
        const auto measure = [&](const auto& task) {
            const double start = CpuSeconds();
            task();
            longest = std::max(longest, CpuSeconds() - start);
        };
        // What the call does right away counts as a frame, too.
        measure(begin);
        int frames = 0;
        while (!isSent) {
            // 1800 frames are half a minute at the pace of a screen.
            if (frames++ > PATIENCE) throw std::runtime_error("Nothing is sent");
            const auto next = std::chrono::steady_clock::now() + std::chrono::duration<double>(SCREEN_FRAME);
            measure([&] { application.Frames(); });
            std::this_thread::sleep_until(next);
        }
        return longest;
    }

    std::function<bool(std::string_view body)> isAwaited;
    bool isSent = false;
    app::SceneEntityDataBuilder builder;
};

// To and fro, at the speed of the joystick. Of many: not each has its share of the physics.
double SecondsOfAStep(headless::Application& application) {
    app::UIEvents::Trigger_PopupKillAll();
    app::FPSDragAndDrop::ActivateWalkMode();
    application.Seconds(5);
    const auto& eyes = app::SceneCameraManager::mainCamera->pose;
    const auto [steps] = BestSeconds(10, [&] {
        for (int i = 0; i < IDLE_FRAMES; ++i) {
            // Ten frames forward, ten back: i = 0 to 9 gives 1 and i = 10 to 19 gives -1. So the
            // walker stays around one spot instead of ending at a wall.
            app::UIEvents::Trigger_VirtualJoystickMove({0, i / 10 % 2 ? -1.0f : 1.0f});
            const engine::Vector3 before = eyes.Position();
            application.Frames();
            // A walker who is stuck would make the frames look cheap.
            if (eyes.Position() == before) throw std::runtime_error("Nobody walks");
        }
    });
    return steps / IDLE_FRAMES;
}

}  // namespace

int main() {
    // Declared before the server, so it is destroyed after it, and the server has its data to the
    // end.
    const headless::TestFolder folder;
    cloud::Options options;
    options.data = folder.path;
    options.passwordPasses = 1;
    cloud::Server server(options);
    const std::string address = "http://localhost:" + std::to_string(server.Start());

    const DemoHomes one(1), many(HOMES);
    Visit visit(options, address);
    // The longest frame printed further down comes from this opening; the time of an object comes
    // from the later ones.
    const Opening first = visit.Open(many);  // everything is fetched
    std::fprintf(stderr, "%d objects in %zu rooms take %.0f ms of work, at most %.0f ms in one frame\n",
                 first.objects, many.project->locationData.size(), first.work * 1e3,
                 first.longestFrame * 1e3);
    double saving = 1e9, ordering = 1e9;
    // Needs the large home, so it stands before the loop that also opens the single one.
    for (int round = 0; round < ROUNDS; ++round) {
        saving = std::min(saving, visit.Save());
        ordering = std::min(ordering, visit.Order());
    }
    PrintRatio("Saving 1,000 objects, longest frame against 50 ms", saving / LONGEST_SENDING_FRAME, 1);
    PrintRatio("Ordering a picture of them, longest frame against 50 ms", ordering / LONGEST_SENDING_FRAME,
               1);

    double few = 1e9, lots = 1e9;  // seconds an object
    for (int round = 0; round < ROUNDS; ++round) {
        // The single home comes second, so it is the one left open for idling and walking below.
        // Swapping the pairs would measure those in twelve homes.
        for (const auto& [homes, best] : {std::pair(&many, &lots), std::pair(&one, &few)}) {
            // Open doesn't return before it has counted an object, so this never divides by zero.
            const Opening again = visit.Open(*homes);
            *best = std::min(*best, again.work / again.objects);
        }
    }
    std::fprintf(stderr, "An object takes %.0f µs in one home, %.0f µs in %d\n", few * 1e6, lots * 1e6,
                 HOMES);
    PrintRatio("Opening 1,000 objects, longest frame against 100 ms", first.longestFrame / LONGEST_FRAME, 1);
    PrintRatio("Opening 1,000 objects against 100, time of an object", lots / few, 1.1);

    visit.application.Seconds(5);
    const auto [idle] = BestSeconds(10, [&] { visit.application.Frames(IDLE_FRAMES); });
    PrintRatio("Demo home, share of a 60 Hz frame", idle / IDLE_FRAMES / SCREEN_FRAME, 0.05);
    PrintRatio("A step of the walk, share of a 60 Hz frame", SecondsOfAStep(visit.application) / SCREEN_FRAME,
               0.005);
}
