// How far a render seems to be. The service tells only now and then: in between the bar goes on by itself,
// and it never goes back.
#pragma once

#include <string>

namespace app {

struct RenderState;

class RenderProgress {
public:
    static constexpr float MAX_PERCENTAGE = 0.99f;         // until the picture is there
    static constexpr float LOADING_TIME_IN_SECONDS = 240;  // in which a render that has just begun gets
    static constexpr float LOADING_MAX_PERCENTAGE = 0.4f;  // this far
    static constexpr float COUNTDOWN_SPEED = 0.1f;         // of the time left, while nobody tells more

    explicit RenderProgress(const RenderState& state);

    void Take(const RenderState& state);
    void Advance(float seconds);

    bool IsWaiting() const { return isWaiting; }  // behind others: nobody works on it yet
    float FillAmount() const { return shown; }    // 0 to 1
    bool IsCountDown() const { return isCountDown; }
    bool IsRenderProcessFinish() const;  // at the bar's end
    std::string PercentageText() const;
    std::string TimeText() const;  // empty when the service doesn't know

private:
    void CountDownFrom(float percentage, double timeLeft);

    bool isWaiting = true;
    bool isCountDown = false;  // the service has begun, and says how long it will take
    float fill = 0, shown = 0;
    float loadingSecondsLeft = LOADING_TIME_IN_SECONDS;
    float fixedPercentageFill = 0;
    double fixedSecondsLeft = 0, secondsLeft = 0;  // of the bar
    double timeLeft = 0;                           // for people
};

}  // namespace app
