// People who save, leave and come back, while their sign-in expires, requests fail and another window changes
// the same project. After each step all that they made must still be somewhere.
#include <fmt/format.h>
#include <gmock/gmock.h>

#include <random>
#include <set>

#include "app/core/session.h"
#include "app/home/rooms/location.h"
#include "app/net/test_client.h"
#include "app/projects/project_events.h"
#include "app/projects/test_other_window.h"
#include "app/projects/test_saving.h"
#include "app/ui/loading.h"
#include "engine/object/scene.h"
#include "engine/ui/control.h"

namespace app {
namespace {

// Plays one person's steps and keeps account of the rooms. Take does a step, waits until the
// screen can be used, and has Check compare the rooms that are owed with those in the cloud, in
// the copies on this device and in the open home. Do and Press change what is owed as people
// build, save, replace or delete.
class Life : public SavingTest {
protected:
    Life() {
        // Projects left in the cloud would count as kept and could clash with the names given
        // here.
        for (const auto& project : other.Projects()) other.Delete(project.id);
        Watch();
    }

    void Take(const std::string& step) {
        story += (story.empty() ? "" : ", ") + step;
        SCOPED_TRACE(story);
        // Read before the step, since the step may close the home, and Check has to know which
        // rooms were in it.
        const RoomNumbers before = Shown();
        isClosed = false;
        Do(step);
        application->Frames(3);
        EXPECT_TRUE(application->Until([] { return !Loading::isCovering; }, 60)) << "nothing can be used";
        application->Seconds(0.4);  // what slides away is gone
        Check(before);
    }

    // What people can do with what they see, but they delete and discard nothing.
    std::vector<std::string> WaysOn() const {
        // The first match decides. The sign-in form and the question for a name each leave a
        // single way on, and the menu counts as usable only after them.
        if (user->CanUse("Entrar")) return {"sign in"};
        if (user->CanUse("Nombre del proyecto")) return {"name it"};
        if (user->CanUse("Menú"))
            return {"build", "menu Guardar", "menu Abrir proyecto", "menu Nuevo proyecto",
                    "menu Cerrar sesión"};
        static const std::set<std::string> BUTTONS{
            "Guardar", "No guardar", "Sustituir",  "Guardar una copia", "Cerrar y volver al proyecto",
            "Aceptar", "Retry",      "Reintentar", "Ahora no",          "Iniciar sesión",
            "Empezar"};
        // This way is there in any case, so the list isn't empty and the random choice can take a
        // remainder by its size.
        std::vector<std::string> ways{"network recovers"};
        for (const auto* control : engine::Scene::FindAll<engine::Control>()) {
            const std::string name = control->Name();
            const bool opens = name.starts_with("Abrir Casa") || name.starts_with("Continuar ");
            if ((opens || BUTTONS.contains(name)) && user->CanUse(name)) ways.push_back("press " + name);
        }
        return ways;
    }

private:
    void Do(const std::string& step) {
        if (step == "build") {
            // Rooms and project names share one counter: the first "build" makes room 1, "name it"
            // then gives "Casa 2", and the next "build" makes room 3.
            LocationInstallationJobCommand::CreateLocationFromData(Outline(++latest));
            EXPECT_TRUE(application->Until([this] { return Shown()[latest]; }));
            owed |= Shown();
        } else if (step.starts_with("menu ")) {
            user->Tap("Menú");
            application->Seconds(0.5);
            Press(step.substr(5));
        } else if (step.starts_with("press ")) {
            Press(step.substr(6));
        } else if (step == "name it") {
            user->Type("Nombre del proyecto", fmt::format("Casa {}", ++latest));
            Press("Guardar");
        } else if (step == "sign in") {
            user->Type("E-mail", cloud::Options().demoEmail);
            user->Type("Contraseña", cloud::Options().demoPassword);
            user->Tap("Entrar");
        } else if (step == "sign-in expires") {
            if (!Session::m_token.empty()) Session::m_token = "old";
        } else if (step == "close page") {
            // The pause and the frame after it come while the old page still runs, which gives it
            // the chance to store its copy. The new browser then needs Watch again for its
            // listener and its network.
            application->engine.Pause(true);
            application->Frames();
            isClosed = true;
            OpenBrowser();
            Watch();
        } else if (step == "other saves") {
            // Without a project of this home in the cloud there is nothing to change, so the step
            // does nothing. Otherwise the other window's room is owed like one built here.
            if (!openProject) return;
            other.AddRoom(openProject->id, ++latest);
            owed.set(latest);
        } else if (step == "other deletes") {
            if (!openProject) return;
            other.Delete(openProject->id);
            // Whoever deletes the project gives up the rooms of the cloud's version. Rooms that
            // were built here and not yet saved stay owed.
            owed &= ~openProject->rooms;
        } else if (const size_t after = step.find(" after "); after != std::string::npos) {
            // "silence after 4" gives the trouble "silence" and a patience of 4; 7 is the length
            // of " after ".
            trouble = step.substr(0, after);
            patience = std::stoi(step.substr(after + 7));
            EXPECT_THAT(trouble, testing::AnyOf("silence", "strangers", "lost answers"));
        } else if (step == "network recovers") {
            trouble.clear();
        } else {
            ADD_FAILURE() << "there is no such step";
        }
    }
    void Press(const std::string& button) {
        // This alone strikes no room off. The home may yet stay open, so Check waits until it has
        // closed.
        if (button == "No guardar") gaveUp = true;
        if (button == "Sustituir") owed &= ~std::exchange(inQuestion, {});  // they know what they replace
        // Comes after the replaced rooms are struck off, so that those which are also in this home
        // are owed again. With rooms 1 and 3 in question and only 1 shown, 3 is dropped and 1
        // stays.
        if (button == "Sustituir" || button.starts_with("Guardar")) owed |= Shown();
        user->Tap(button);
    }

    void Check(const RoomNumbers& before) {
        RoomNumbers kept;
        std::set<std::string> names;
        openProject.reset();
        for (const auto& project : other.Projects()) {
            // A project that was stored twice would show up here as a second one of the same name.
            EXPECT_TRUE(names.insert(project.name).second) << "there are two of " << project.name;
            kept |= project.rooms;
            if (project.id == CurrentProject::Instance().GetProjectId()) openProject = project;
        }
        // Strikes off the rooms that were in the closed home and aren't in the cloud. With 1 and 3
        // shown before and 1 in the cloud, 3 is given up and 1 is still owed. This must come
        // before the copies on this device are added to kept.
        if (gaveUp && isClosed) owed &= ~before | kept;
        if (isClosed || user->CanUse("Menú")) gaveUp = false;  // also when they have come back to it
        // Holds the rooms that the cloud had when the question came up, and isn't renewed while
        // the question stands. What another window saves in the meantime is therefore still owed
        // after "Sustituir".
        if (!user->CanUse("Sustituir"))
            inQuestion.reset();
        else if (inQuestion.none() && openProject)
            inQuestion = openProject->rooms;

        for (const auto& file : application->storage.List(engine::Folder::Persistent, "autosaved"))
            if (file.ends_with(".home"))
                kept |= RoomsOf(*application->storage.Read(engine::Folder::Persistent, file));
        // A room may be in several places, but each one owed must be in at least one. The
        // difference is compared with an empty set, so a failure prints the missing rooms.
        EXPECT_EQ(owed & ~(kept | Shown()), RoomNumbers()) << "rooms that are nowhere";
    }

    // A room is known by the place of its centre, from which NumberAt tells its number. That works
    // for rooms from any window and needs no names or ids.
    static RoomNumbers Shown() {
        RoomNumbers rooms;
        for (const Location& room : WorldManager::Instance()->hierarchyIterator->GetLocations())
            rooms.set(NumberAt(room.GetLocationBehaviour()->GetLocationCenter()));
        return rooms;
    }

    // Needed once for each browser, and it also ends any trouble, so a page opened anew begins
    // with a working network.
    void Watch() {
        trouble.clear();
        UIEvents::OnProjectClosed.Add(&listener, [this] { isClosed = true; });
        application->network.intercept = [this](const auto& request) { return Disturb(request); };
    }
    std::optional<engine::HttpAnswer> Disturb(const engine::HttpRequest& request) {
        const auto isFor = [&request](const char* part) {
            return request.url.find(part) != std::string::npos;
        };
        const bool matters = isFor("/assets") || isFor("/uploads/") || isFor("/logout");
        // The countdown comes last, so requests of other kinds, or those sent without trouble,
        // don't use it up. With "silence after 1" the first request that matters gets through, and
        // the second and all later ones fail until the network recovers.
        if (!matters || trouble.empty() || patience-- > 0) return std::nullopt;
        // An answer that isn't from the service, though its status says that the thing doesn't
        // exist. It must not be taken for a deleted project.
        if (trouble == "strangers") return TestNetwork::Answer(404, "<html>Not found</html>");
        // The request still reaches the cloud, but the app hears of no connection. What it asked
        // for may have been done without its knowing.
        if (trouble == "lost answers") other.Ask(request);
        return TestNetwork::NoConnection();
    }

    OtherWindow other{home};
    engine::Object listener;
    std::string story, trouble;
    int patience = 0;                    // requests that get through before the trouble begins
    size_t latest = 0;                   // room or name
    std::optional<Project> openProject;  // as the cloud has it

    RoomNumbers owed;        // made by anybody, and neither replaced nor given up knowingly since
    RoomNumbers inQuestion;  // what "Sustituir" would replace
    bool gaveUp = false, isClosed = false;  // "No guardar"; the home has left the editor in this step
};

// --- What went wrong once ---

struct Story {
    const char *name, *steps;
};
class Stories : public Life, public testing::WithParamInterface<Story> {};

TEST_P(Stories, LoseNothing) {
    std::istringstream steps(GetParam().steps);
    // Skipping white space lets the steps go over several lines, while spaces within a step stay.
    // The run ends at the first failure, since later steps would only repeat it.
    for (std::string step; std::getline(steps >> std::ws, step, ',') && !HasFailure();) Take(step);
}

// Steps are split at commas, so none may contain one. Numbers in button names follow from the
// shared counter: "Abrir Casa 2" fits because one "build" came before "name it".
constexpr Story STORIES[] = {
    {"WhoReplacesAVersionReplacesNoLaterOne",
     "build, menu Guardar, name it, build, other saves, menu Guardar, silence after 0, press Sustituir, "
     "press Aceptar, network recovers, other saves, menu Guardar"},
    {"WhatIsSavedBeforeTheAnswerIsNotReplaced",
     "build, menu Guardar, name it, build, other saves, menu Guardar, other saves, press Sustituir"},
    {"WhoComesBackHasGivenNothingUp",
     "build, menu Guardar, name it, build, menu Nuevo proyecto, press No guardar, "
     "press Cerrar y volver al proyecto, sign-in expires, menu Guardar, press Iniciar sesión, sign in"},
    {"WhoCannotSignOutHasGivenNothingUp",
     "build, menu Guardar, name it, build, silence after 0, menu Cerrar sesión, press No guardar, "
     "press Aceptar, network recovers, sign-in expires, menu Guardar, press Iniciar sesión, sign in"},
    {"OnlyTheServiceKnowsThatAProjectIsGone",
     "build, menu Guardar, name it, build, strangers after 3, menu Guardar, press Aceptar, "
     "network recovers, menu Guardar"},
    {"WhatWasDeletedElsewhereIsStoredAnewOnce",
     "build, menu Guardar, name it, build, close page, menu Abrir proyecto, press Abrir Casa 2, "
     "other deletes, silence after 4, menu Guardar, press Aceptar, network recovers, menu Guardar, "
     "menu Abrir proyecto, press Abrir Guardado automático: Casa 2, menu Guardar, press Guardar una copia, "
     "name it"},
    {"AnUnchangedHomeMayBeTheLastOne",
     "build, menu Guardar, name it, other deletes, sign-in expires, menu Guardar, press Iniciar sesión, "
     "sign in"},
};
// The names become parts of test names, so they may have only letters and digits.
INSTANTIATE_TEST_SUITE_P(, Stories, testing::ValuesIn(STORIES),
                         [](const auto& story) { return std::string(story.param.name); });

// --- What may go wrong yet. Longer runs choose their own: FROM=100 TO=900 STEPS=50 ---

uint32_t Chosen(const char* name, uint32_t usual) {
    const char* chosen = std::getenv(name);
    return chosen ? static_cast<uint32_t>(std::stoul(chosen)) : usual;
}

class RandomLives : public Life, public testing::WithParamInterface<uint32_t> {};

TEST_P(RandomLives, LoseNothing) {
    static const std::vector<std::string> EVENTS{
        "sign-in expires",      "other saves",       "other deletes",    "silence after 1", "silence after 4",
        "lost answers after 3", "strangers after 3", "network recovers", "close page"};
    // The seed is the test's parameter, so the same choices can be drawn again: FROM=7 TO=8 runs
    // seed 7 alone.
    std::mt19937 random(GetParam());
    for (uint32_t i = Chosen("STEPS", 25); i > 0 && !HasFailure(); --i) {
        // About three steps in four are something that people can do on the present screen, and
        // the rest are events from outside. WaysOn is asked anew each time, as the last step may
        // have changed the screen.
        const auto ways = random() % 4 ? WaysOn() : EVENTS;
        Take(ways[random() % ways.size()]);
    }
}

// The end isn't included: the usual 1 and 4 give the seeds 1, 2 and 3.
INSTANTIATE_TEST_SUITE_P(Seeds, RandomLives, testing::Range(Chosen("FROM", 1), Chosen("TO", 4)));

}  // namespace
}  // namespace app
