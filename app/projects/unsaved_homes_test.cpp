// What isn't saved yet, and comes back after everything that can happen to a page.
#include <gmock/gmock.h>

#include "app/catalogue/records/object_json.h"
#include "app/commands/job_manager.h"
#include "app/commands/objects/object_3d_installation_job_command.h"
#include "app/core/session.h"
#include "app/projects/test_saving.h"
#include "app/ui/pointer/scene_pointer.h"
#include "engine/visit.h"

namespace app {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

// Adds to the saving tests a page that closes in an orderly way, where OpenBrowser alone stands
// for one that was killed.
class UnsavedHomesTest : public SavingTest {
protected:
    void ClosePageAndOpenCopy() {
        // The pause is the page's last chance to write its copy, and the frames let that happen
        // before the next page looks for it.
        application->engine.Pause(true);
        application->Frames();
        OpenBrowser();
        ASSERT_EQ(Copies().size(), 1u);
        OpenCopy(Copies()[0]);
    }
};

// AutoSaveScene isn't called here, so the copy has to come from the passing of time alone.
TEST_F(UnsavedHomesTest, AnUnsavedHomeComesBackAfterTheBrowserWasKilled) {
    BuildRoom();
    application->Seconds(61);
    EXPECT_THAT(Copies(), IsEmpty()) << "it is open";
    OpenBrowser();
    // An empty home must neither replace the copy nor add one: there is still exactly one
    // afterwards.
    application->Seconds(61);  // with an empty editor
    const auto copies = Copies();
    ASSERT_EQ(copies.size(), 1u);
    EXPECT_EQ(copies[0]->name, "Auto Guardado");
    OpenCopy(copies[0]);
    EXPECT_EQ(Rooms(), 1u);
    EXPECT_TRUE(CurrentProject::Instance().projectHasChanges) << "it is nowhere else";
    EXPECT_FALSE(Projects().CanUserSaveThisProject()) << "it has no name yet";

    // No time passes between opening the copy and this second kill, so opening it must not leave
    // the home without a copy.
    OpenBrowser();
    ASSERT_EQ(Copies().size(), 1u) << "killed again at once";
    OpenCopy(Copies()[0]);
    SaveAs("Recuperado");
    OpenBrowser();
    // Saved under a name, the home needs its copy no longer.
    EXPECT_THAT(Copies(), IsEmpty());
}

// BuildRoom isn't called: a single sofa must be enough to make a home worth a copy.
TEST_F(UnsavedHomesTest, FurnitureThatStandsInNoRoomComesBackToo) {
    const auto sofa = std::make_shared<ObjectJson>();
    sofa->_id = "sofa";
    JobManager::Instance()->AddJob(std::make_shared<Object3dInstallationJobCommand>(engine::Vector3(), sofa));
    application->Seconds(61);
    OpenBrowser();
    EXPECT_EQ(Copies().size(), 1u);
}

// A copy brings back the name and id of its project, so that saving replaces the project instead
// of adding another.
TEST_F(UnsavedHomesTest, AHomeThatComesBackIsStillTheSameProject) {
    // Each call adds one room that is in the copy but not yet in the cloud.
    const auto comeBack = [this] {
        BuildRoom();
        Projects().AutoSaveScene();
        OpenBrowser();
        ASSERT_EQ(Copies().size(), 1u);
        OpenCopy(Copies()[0]);
        EXPECT_EQ(CurrentProject::Instance().GetProjectName(), "Terraza");
        EXPECT_EQ(CurrentProject::Instance().GetProjectId(), Find("Terraza")._id);
        EXPECT_TRUE(CurrentProject::Instance().projectHasChanges);
    };
    BuildRoom();
    SaveAs("Terraza");
    comeBack();
    Save();
    EXPECT_FALSE(CurrentProject::Instance().projectHasChanges);
    // One room was saved and one came back with the copy: two rooms in one project of that name.
    EXPECT_THAT(Names(), testing::Contains("Terraza").Times(1));
    EXPECT_EQ(RoomsInFile("Terraza"), 2u);

    comeBack();
    // Now the cloud has a version that the open home doesn't come from. The copy has to carry this
    // knowledge through the restart, so that saving asks first.
    SaveElsewhere("Terraza");
    Projects().AutoSaveScene();
    OpenBrowser();
    OpenCopy(Copies()[0]);
    Save();
    EXPECT_TRUE(user->Sees("se ha guardado en otro sitio"));
    user->Tap("Sustituir");
    WaitForCloud();
    // The third room comes from the second round, and the user's answer puts this home over the
    // one saved elsewhere.
    EXPECT_EQ(RoomsInFile("Terraza"), 3u);
}

TEST_F(UnsavedHomesTest, WhatIsEditedDuringASaveComesBackWithTheNewVersion) {
    BuildRoom();
    SaveAs("Porche");
    BuildRoom();
    // Plays a user who edits while the save is under way: the change is made at the moment the
    // scene file is sent.
    application->network.intercept = [](const engine::HttpRequest& request) {
        const std::string body(request.body.begin(), request.body.end());
        if (body.find("file=scenefile") != std::string::npos) {
            CurrentProject::Instance().projectHasChanges = true;
            Projects().AutoSaveScene();
        }
        // No answer of its own, so the request takes its usual way.
        return std::optional<engine::HttpAnswer>();
    };
    Save();
    // The end of the save must not clear a change that was made after the file had been put
    // together.
    EXPECT_TRUE(CurrentProject::Instance().projectHasChanges);
    OpenBrowser();
    OpenCopy(Copies().at(0));
    Save();
    // The copy was written before the save ended, yet has to count as based on the version that
    // this save made. Otherwise saving would stop to ask about a foreign version.
    EXPECT_FALSE(CurrentProject::Instance().projectHasChanges) << "nobody else has saved";
}

TEST_F(UnsavedHomesTest, APageThatDiesBeforeItHearsOfItsSaveHasSavedItItself) {
    const auto dieWhileSaving = [this] {
        // Holding begins with the scene file and not before, so that this doesn't stop the earlier
        // requests of the same save.
        application->network.intercept = [this](const engine::HttpRequest& request) {
            const std::string body(request.body.begin(), request.body.end());
            if (body.find("file=scenefile") != std::string::npos) application->network.held = "/uploads/";
            return std::optional<engine::HttpAnswer>();
        };
        BuildRoom();
        // This copy lacks the room that is built next. Two rooms after the first round therefore
        // show that saving renews the copy.
        Projects().AutoSaveScene();
        BuildRoom();
        Projects().TrySaveSceneNoPopup("Pajar", false);
        application->Seconds(5);
        OpenBrowser();
        ASSERT_EQ(Copies().size(), 1u);
        OpenCopy(Copies()[0]);
        // The cloud has as many rooms as the copy, so the file did arrive, although the page died
        // without hearing of it.
        EXPECT_EQ(RoomsInFile("Pajar"), Rooms());
    };
    dieWhileSaving();
    EXPECT_EQ(Rooms(), 2u);
    dieWhileSaving();
    // The second round starts from the two rooms that came back and adds two more, this time to a
    // project that already exists.
    EXPECT_EQ(Rooms(), 4u);
    Save();
    EXPECT_FALSE(CurrentProject::Instance().projectHasChanges) << "nobody else has saved";
    EXPECT_THAT(Names(), testing::Contains("Pajar").Times(1));
}

// The page dies while the picture is held, and the copy must already know the name that the home
// was being saved under.
TEST_F(UnsavedHomesTest, APageThatDiesAsSoonAsItSavesKeepsTheHomeAndItsName) {
    for (const char* name : {"Hórreo", "Hórreo 2"}) {  // a new home, then a copy of it
        BuildRoom();
        application->network.held = "/assets";  // the picture
        Projects().TrySaveSceneNoPopup(name, true);
        application->Seconds(2);
        OpenBrowser();
        ASSERT_EQ(Copies().size(), 1u);
        OpenCopy(Copies()[0]);
        EXPECT_EQ(CurrentProject::Instance().GetProjectName(), name);
        // Finishes under the same name what the dead page had begun.
        Save();
        EXPECT_EQ(RoomsInFile(name), Rooms());
    }
    // The second round added a room and saved it as "Hórreo 2", so the first home must still have
    // its single room.
    EXPECT_EQ(RoomsInFile("Hórreo"), 1u);
}

// Leaves three copies: two homes of one account, one with a name and one without, and a home of a
// second account.
TEST_F(UnsavedHomesTest, EveryHomeAndEveryAccountHasACopyOfItsOwn) {
    BuildRoom();
    SaveAs("Casa");
    BuildRoom();
    application->Seconds(61);
    OpenBrowser();
    BuildRoom();
    application->Seconds(61);
    // Another account on the same device must not see the two copies made so far.
    Session::m_userId += 1;
    EXPECT_THAT(Copies(), IsEmpty());
    Projects().StartNewProject();
    BuildRoom();
    application->Seconds(61);

    OpenBrowser();
    BuildRoom();
    // Saved at once, this home leaves no copy and is missing from the list below.
    SaveAs("Otra");
    std::map<std::string, size_t> rooms;
    for (const auto& copy : Copies()) rooms[copy->name] = RoomsIn(Projects().LoadAutoSaveScene(copy->_id));
    // The map sorts by name, which gives the order expected here. "Casa" has two rooms, the saved
    // one and the one built after it.
    EXPECT_THAT(rooms, ElementsAre(testing::Pair("Auto Guardado", 1u), testing::Pair("Casa", 2u)));
    Session::m_userId += 1;
    EXPECT_EQ(Copies().size(), 1u);
    // Deleting the second account's copy must leave both of the first account's, which are counted
    // again below.
    Projects().DeleteAutoSaveScene(Copies()[0]->_id);
    Session::m_userId -= 1;
    EXPECT_EQ(Copies().size(), 2u);
}

// The older form kept the record and the scene in two preferences. The test builds it from a copy
// of today's form, which it deletes so that nothing else can be found.
TEST_F(UnsavedHomesTest, TheCopyOfAnEarlierVersionIsStillFound) {
    BuildRoom();
    Projects().AutoSaveScene();
    OpenBrowser();
    const auto copy = Copies()[0];
    const auto scene = ReadProjectFile(Projects().LoadAutoSaveScene(copy->_id)).value;
    Projects().DeleteAutoSaveScene(copy->_id);
    application->storage.SetPreference("SceneLowJson_Autosaved", engine::WriteJson(*copy));
    // The record beside it is intact, but a home whose scene can't be read must not be offered.
    // The last sample parses well and has the wrong things inside: a null and a number in place of
    // objects.
    for (const char* damaged : {"", "null", "[]", R"({"locationData": [null, {"WallData": 7}]})"}) {
        application->storage.SetPreference("Auto Guardado", damaged);
        EXPECT_THAT(Copies(), IsEmpty()) << damaged;
    }
    application->storage.SetPreference("Auto Guardado", engine::WriteJson(scene));
    ASSERT_EQ(Copies().size(), 1u);
    OpenCopy(Copies()[0]);
    EXPECT_EQ(Rooms(), 1u);
    // Opening the copy also clears the old preference, or it would be offered again.
    EXPECT_FALSE(application->storage.Preference("Auto Guardado"));
}

// The home is in the cloud, but its copy can't tell which version it comes from.
TEST_F(UnsavedHomesTest, ACopyThatKnowsNoVersionReplacesNone) {
    BuildRoom();
    SaveAs("Bohío");
    BuildRoom();
    Projects().AutoSaveScene();
    // Edits the stored record by hand; files with other endings stay as they are.
    for (const std::string& file : application->storage.List(engine::Folder::Persistent, "autosaved")) {
        if (!file.ends_with(".json")) continue;
        const auto bytes = *application->storage.Read(engine::Folder::Persistent, file);
        auto record = engine::ParseJson({reinterpret_cast<const char*>(bytes.data()), bytes.size()}).value;
        record["project"]["version"] = "";
        const std::string text = engine::ToText(record);
        application->storage.Write(engine::Folder::Persistent, file, {text.begin(), text.end()});
    }
    OpenBrowser();
    OpenCopy(Copies().at(0));
    Save();
    // An unknown version must lead to the question, and not to silent replacement of what is in
    // the cloud.
    EXPECT_TRUE(user->Sees("se ha guardado en otro sitio"));
}

// Checks that an unchanged home isn't written again, neither by time nor by a pause.
TEST_F(UnsavedHomesTest, ACopyIsWrittenWhenSomethingHasChanged) {
    const auto content = [this] {
        const auto files = application->storage.List(engine::Folder::Persistent, "autosaved");
        return files.empty() ? engine::Bytes()
                             : *application->storage.Read(engine::Folder::Persistent, files[0]);
    };
    // Bytes that no real copy consists of: as long as they are in the file, nothing has written it
    // again.
    const engine::Bytes mark{1, 2, 3};
    BuildRoom();
    application->Seconds(61);
    const std::string home = application->storage.List(engine::Folder::Persistent, "autosaved")[0];
    application->storage.Write(engine::Folder::Persistent, home, mark);
    application->Seconds(121);
    application->engine.Pause(true);
    application->Frames();
    EXPECT_EQ(content(), mark);
    // With a second room there is something new, and the same pause must now write over the mark.
    BuildRoom();
    application->engine.Pause(true);
    application->Frames();
    EXPECT_EQ(RoomsIn(content()), 2u);
}

// With false the copy isn't stored within the call but some frames later.
TEST_F(UnsavedHomesTest, ACopyIsStoredInAStepOfItsOwnUnlessItIsNeedlessByThen) {
    const auto copies = [this] { return application->storage.List(engine::Folder::Persistent, "autosaved"); };
    BuildRoom();
    Projects().AutoSaveScene(false);
    EXPECT_THAT(copies(), IsEmpty());
    // The home is given up before that step comes, so its pending copy must be dropped and not
    // written for the new, empty project.
    Projects().StartNewProject();
    user->Frames(2);
    EXPECT_THAT(copies(), IsEmpty());
    BuildRoom();
    // The same without giving the home up, to show that two frames are enough for the copy to be
    // written.
    Projects().AutoSaveScene(false);
    user->Frames(2);
    EXPECT_FALSE(copies().empty());
}

TEST_F(UnsavedHomesTest, WhoUndoesBackToWhatIsSavedHasNothingToSave) {
    const auto copies = [this] { return application->storage.List(engine::Folder::Persistent, "autosaved"); };
    // The frames before the tap let the button follow the last change, those after it let the
    // change take effect. Returns whether there is something to save then.
    const auto press = [this](const char* button) {
        user->Frames(2);
        user->Tap(button);
        user->Frames(2);
        return static_cast<bool>(CurrentProject::Instance().projectHasChanges);
    };
    EXPECT_FALSE(user->Sees("Cambios sin guardar")) << "nor has a new home";
    BuildRoom();
    user->Frames(2);
    EXPECT_TRUE(user->Sees("Cambios sin guardar"));
    SaveAs("Palomar");
    BuildRoom();
    Projects().AutoSaveScene();
    EXPECT_FALSE(copies().empty());
    user->Frames(2);
    EXPECT_TRUE(user->Sees("Cambios sin guardar"));
    // Undoing takes the second room away, which leaves just what was saved: the mark goes, and the
    // copy with it.
    EXPECT_FALSE(press("Deshacer"));
    EXPECT_FALSE(user->Sees("Cambios sin guardar"));
    EXPECT_THAT(copies(), IsEmpty());
    // Redoing departs from the saved state again, and the home must get a new copy.
    EXPECT_TRUE(press("Rehacer"));
    Projects().AutoSaveScene();
    EXPECT_FALSE(copies().empty());

    KillCloud(4, true);  // it gets the file, but can't say so
    Save();
    user->Tap("Aceptar");
    RestartCloud();
    // After a save of unknown outcome, the one-room state no longer counts as saved. Rightly so,
    // since the cloud holds two rooms by now.
    EXPECT_TRUE(press("Deshacer"));
    EXPECT_EQ(RoomsInFile("Palomar"), 2u);
}

TEST_F(UnsavedHomesTest, WhatIsBeingSavedCountsAsUnsavedUntilTheCloudHasIt) {
    BuildRoom();
    SaveAs("Desván");
    BuildRoom();
    // Not waited for: the frames below run while the save is still on its way.
    Projects().TrySaveScene({});
    for (int frame = 0; frame < 5; ++frame) {
        EXPECT_TRUE(CurrentProject::Instance().projectHasChanges);
        user->Frames();
    }
    // Closed in the middle of the save, the page must leave a copy with both rooms.
    ClosePageAndOpenCopy();
    EXPECT_EQ(Rooms(), 2u);

    // With the cloud down the save fails, and the copy has to be there without another minute of
    // waiting.
    KillCloud(0);
    SaveAs("Desván 2");
    user->Tap("Aceptar");
    RestartCloud();
    OpenBrowser();
    EXPECT_EQ(Copies().size(), 1u) << "a failed save makes a copy at once";
}

TEST_F(UnsavedHomesTest, TheCopyWaitsUntilNothingIsBeingDraggedUnlessThePageCloses) {
    // Takes the press and notes whether its drag is broken off, which is how the test learns that
    // a copy interrupted the user.
    struct Hand : PointerUser {
        bool TakesPress() override { return true; }
        void CancelDrag() override { isEmpty = true; }
        bool isEmpty = false;
    } hand;
    BuildRoom();
    user->Hold({400, 300}, 0.1);
    user->MoveTo({450, 300});
    // Longer than the 61 seconds that bring a copy in other tests, so one is due while the pointer
    // is still held.
    application->Seconds(70);
    EXPECT_FALSE(hand.isEmpty);
    user->Release();
    application->Frames(2);
    BuildRoom();
    user->Hold({400, 300}, 0.1);
    user->MoveTo({450, 300});
    // A closing page can't wait for the release: the room built just before must be in the copy,
    // although a drag is going on.
    ClosePageAndOpenCopy();
    EXPECT_EQ(Rooms(), 2u);
}

// A page among others of a browser, which may refuse to store copies of homes.
struct TestVisit : engine::Visit {
    bool isRemembered = true, knowsOthers = true, asks = false;
    std::string name = "here", other;

    // Becomes the current visit for as long as it lives, so a test declares it before the steps
    // that should see it.
    TestVisit() { current = this; }
    ~TestVisit() override { current = nullptr; }
    // Refuses the folder of the copies alone; everything else is stored as usual.
    bool IsRemembered(const std::string& folder) override { return isRemembered || folder != "autosaved/"; }
    void AskBeforeLeaving(bool asksNow) override { asks = asksNow; }
    std::string Name() override { return name; }
    bool KnowsOthers() override { return knowsOthers; }
    // Knows of one other open page at most, the one named in other.
    bool IsGoingOn(const std::string& visit) override { return visit == other; }
};

TEST_F(UnsavedHomesTest, NobodyIsOfferedWhatIsOpenInAnotherPage) {
    TestVisit visit;
    OpenBrowser();
    BuildRoom();
    Projects().AutoSaveScene();
    // The page that made the copy, "here", becomes the other one still open, and this page goes on
    // under a new name.
    visit.other = std::exchange(visit.name, "another");
    OpenBrowser();
    EXPECT_THAT(Copies(), IsEmpty());
    // Once that page is gone, its home is free to be offered.
    visit.other.clear();
    ASSERT_EQ(Copies().size(), 1u);
    // The id of a copy can be announced like the name of a page, and has to hide the copy in the
    // same way.
    visit.other = Copies()[0]->_id;
    EXPECT_THAT(Copies(), IsEmpty()) << "another page is about to open it";
}

TEST_F(UnsavedHomesTest, OnlyHomesOfThisPageAreOfferedWhileNobodyKnowsWhichOthersAreOpen) {
    TestVisit visit;
    // Makes one copy under each name; the page keeps the second name.
    for (const char* name : {"first", "second"}) {
        visit.name = name;
        Projects().StartNewProject();
        BuildRoom();
        Projects().AutoSaveScene();
    }
    Projects().StartNewProject();
    // The first copy might be open somewhere, and nobody can tell. It must be held back until the
    // others are known again.
    visit.knowsOthers = false;
    ASSERT_EQ(Copies().size(), 1u);
    // The id of a copy starts with the name of the page that made it and a dot.
    EXPECT_TRUE(Copies()[0]->_id.starts_with("second."));
    visit.knowsOthers = true;
    EXPECT_EQ(Copies().size(), 2u);
}

// Else a page that dies right then takes its own version for somebody else's.
TEST_F(UnsavedHomesTest, AHomeIsSentOnceTheDeviceKnowsItsVersion) {
    // Keeps the callback instead of calling it, like a device that hasn't finished writing.
    struct : TestVisit {
        std::function<void()> goOn;
        void Remember(std::function<void()> onDone) override { goOn = std::move(onDone); }
    } visit;
    BuildRoom();
    Projects().TrySaveSceneNoPopup("Cabaña", false);
    EXPECT_TRUE(application->Until([&] { return visit.goOn != nullptr; }));
    // However long the device takes, the home must not show up in the cloud before it is done.
    application->Seconds(5);
    EXPECT_THAT(Names(), testing::Not(testing::Contains("Cabaña")));
    visit.goOn();
    WaitForCloud();
    EXPECT_EQ(RoomsInFile("Cabaña"), 1u);
}

TEST_F(UnsavedHomesTest, WithoutRoomForAnotherCopyTheOneThatWasOpenedIsKeptUntilItIsSaved) {
    BuildRoom();
    Projects().AutoSaveScene();
    OpenBrowser();
    const auto copy = Copies().at(0);
    TestVisit visit;
    // The new copy would need the old one's file as a folder, so writing it fails, and the opened
    // copy is the last one left.
    visit.name = copy->_id + ".json/full";  // nothing can be written below a file
    OpenCopy(copy);
    EXPECT_FALSE(Projects().LoadAutoSaveScene(copy->_id).empty());
    SaveAs("Palloza");
    OpenBrowser();
    // Saving makes the old copy needless too, although it was made under another name.
    EXPECT_THAT(Copies(), IsEmpty());
}

// Where copies are refused, the page asks before it is left, and this has to follow the unsaved
// changes.
TEST_F(UnsavedHomesTest, WhereNothingIsRememberedTheUserLearnsItOnce) {
    TestVisit visit;
    visit.isRemembered = false;
    application->Seconds(10);
    EXPECT_FALSE(visit.asks) << "there is nothing to lose";
    BuildRoom();
    application->Seconds(10);
    EXPECT_TRUE(visit.asks);
    EXPECT_TRUE(user->Sees("no guarda copias"));
    user->Tap("Aceptar");

    SaveAs("Bodega");
    // Nothing is unsaved now, so leaving needs no question.
    application->Frames(2);
    EXPECT_FALSE(visit.asks);
    BuildRoom();
    application->Seconds(10);
    EXPECT_TRUE(visit.asks);
    // The second unsaved change brings the question back, but not the message that was already
    // read.
    EXPECT_FALSE(user->Sees("no guarda copias"));
    // As soon as copies can be kept, the question goes, even with the change still unsaved.
    visit.isRemembered = true;
    application->Frames(2);
    EXPECT_FALSE(visit.asks);
}

}  // namespace
}  // namespace app
