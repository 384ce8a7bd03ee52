#pragma once
#include "engine/core/Shared.h"
#include "engine/core/Static.h"
#include "engine/core/Task.h"
#include "foundation/Singleton.h"

class Component_NGUI_UITransition;
class Level;
class ModalDialogDefinition;
class UiLabel;
class UiProgressBar;
class UiSprite;
struct SaveData_Level;

/// The clock of a challenge. It stands still while the board does. When it runs out,
/// players buy time or give up.
class ZoChallengeLevelController : public Singleton<ZoChallengeLevelController> {
public:
    enum class LevelState { Intro, Running, Paused, Finished, Disabled };

    /// If there is a stage left to win, explains the task, then starts the clock.
    void Begin();
    /// After the intro, and then after the level's opening tip, if it has one.
    void StartLevel();
    /// Call it when the level is won.
    void Deactivate();
    static bool IsRunning();

    /// For the analytics: "start", "add_time", "stuck" or "victory".
    static void Report(const char* step);

    float TimeLeft() const { return timeLeftInSeconds; }
    int GetTimeBoostCost() const;  // in gems
    float GetTimeAwarded() const;  // seconds
    void AwardMoreTime(float seconds);
    void OpenBuyTime();
    void OnTimerClicked();

    void Awake() override;
    void Update() override;
    static void Describe(Fields<ZoChallengeLevelController>& fields);

    struct Statics {
        bool hasReceivedFreeTimeBoost = false;  // one free purchase
    };
    static Statics& S() { return Static<Statics>(); }

    // With the level's save.
    void SavePart(SaveData_Level& save) const;
    void LoadPart(const SaveData_Level& save);

private:
    void TryChangeMusic(Level& level) const;
    void ShowTime();
    Task<> ShowIntro(Shared<ModalDialogDefinition> intro);
    Task<> ShowWayToShop();
    Task<> TimeUp();
    Task<> AskForMoreTime();
    Task<> CountDown();

    LevelState levelState = LevelState::Disabled;
    float totalTimeInSeconds = 0, timeLeftInSeconds = -1;  // -1: the level is fresh
    int numPurchasesMade = 0;
    bool m_hasAskedForTip = false, m_isCountedDown = false;

    Ref<Node> m_timer, m_clock, m_plus;
    Ref<UiLabel> m_time, m_countdown;
    Ref<UiProgressBar> m_slider;
    Ref<UiSprite> m_fill;
    Ref<Component_NGUI_UITransition> m_timeUpBanner;
    Vector3 m_clockPlace;
};
