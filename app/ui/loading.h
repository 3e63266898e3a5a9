// Covers everything while something takes its time, and shows how far it has come.
#pragma once

#include "engine/ui/build.h"

namespace app {

// Whoever has work for the user to wait for shows it over UIEvents with a number of tasks; NetworkEvents
// tells of tasks that are added, advance and end. It never closes by itself.
class Loading : public engine::Component {
public:
    static inline bool isCovering = false;  // nothing else can be used then

    // What the overlay is there for, once it shows: for people who only hear it.
    static void Explain(const std::string& purpose);

    void OnCreated() override;
    void OnFrame() override;

private:
    void OnShowLoading(int tasks, float opacity, bool lockMe);
    void OnHideLoading();
    void OnLoadAddTask();
    void OnLoadUpdateTasks();
    void OnLoadProgress(float partial);
    void OnConnectionPopupOpened();
    void OnConnectionPopupClosed();

    void Cover(bool covers);
    engine::Routine Appear(double patience);
    engine::Routine Reassure();
    void ShowPercent(float percent);

    engine::Ref<engine::SceneObject> cover;
    engine::Ref<engine::Image> progress;
    engine::Ref<engine::Label> purpose, progressPercent, late;
    engine::RoutineHandle appearing, reassuring;

    int totalTasks = 1, currentTask = 1;  // counted from 1; more may end than were ever announced
    float share = 0;                      // of all, as people see it
    bool isLocked = false;                // tasks that others add don't count
    bool isAlertShowing = false;          // about the connection
    bool stepsAside = false;              // for it
};

}  // namespace app
