#pragma once
#include <string>
#include <vector>

#include "engine/core/List.h"
#include "engine/core/Task.h"
#include "foundation/Singleton.h"
#include "text/IFollowsLanguage.h"

class CompleteLevelQuicklyButton;
class ComponentNGUIButtonCameraFreeView;
class Component_CurrencyBar;
class Component_FirstDragonAnimation;
class Component_FogArea;
class Component_Land2TimedOffer;
class Component_NGUI_Button_ScrollLock;
class Component_NGUI_EggBankButton;
class Component_NGUI_EventBar;
class Component_NGUI_GoalProgressPopup;
class Component_NGUI_ManualTimedOffer;
class Component_NGUI_UITransition;
class Componet_ServerTimedBundleMgr;
class DrawnObject;
class Goal;
class HUD_Button_Discovery;
class UiLabel;
class UiSprite;
struct IEventStatusChecker;
enum class CurrencyID : int;

/// The screen over a level: where its parts are, and what it shows when something happens on the board. The
/// template "Level_HUD" has it, and a place for each of these parts.
class InLevel_UIEventHandler : public Singleton<InLevel_UIEventHandler>, public IFollowsLanguage {
public:
    static constexpr float k_zoomAtStart = 7;

    // ---- Its parts, set by the scene ----
    Ref<Node> hudContainer, infoPanelContainer;  // what `HideHomeUI` hides
    Ref<Node> m_showHomeUIButton;                // there meanwhile
    List<Ref<Node>> HomeButtons;                 // that only a camp has
    List<Ref<Node>> m_hiddenOnceWon;
    Ref<Node> raziHud;  // the guide, for who wants his company; else what wins the level:
    Ref<Node> objectiveDisc;
    Ref<Component_NGUI_Button_ScrollLock> ScrollLockButton;
    Ref<ComponentNGUIButtonCameraFreeView> CameraFreeViewLockButton;
    Ref<CompleteLevelQuicklyButton> Obj_CompleteLevelQuick;
    Ref<Node> Obj_HomeArea_ExitToWorldButton, Obj_NormalLevel_ExitButton;
    Ref<UiLabel> ScoreLabel, ScoreLabel_PointsAmount;
    Ref<Node> StarTally_Obj;
    Ref<UiLabel> StarTally_Label;
    Ref<Component_NGUI_UITransition> StarTally_RaysTransitioner;
    Ref<UiSprite> headIcon;
    List<Ref<Node>> GoalButtons_Empty, GoalButtons_Full;  // of each goal: its tag, and its star
    List<Ref<Component_NGUI_GoalProgressPopup>> GoalProgressPopups;
    Ref<Component_FirstDragonAnimation> firstDragonAnim;
    Ref<UiLabel> HeadlineGeneric_Label;
    Ref<Component_NGUI_UITransition> HeadlineGeneric_Transitioner;
    Ref<Component_CurrencyBar> Bar_Coins, Bar_Stone, Bar_Premium, Bar_Energy;
    Ref<Component_NGUI_UITransition> Headline_DragonsAsleep_WorldMapArrowReminder;
    Ref<Node> ScorePointsFlyTarget;
    Ref<Component_NGUI_EggBankButton> Egg_Bank;
    Ref<HUD_Button_Discovery> DiscoveryHudButton;
    Ref<Componet_ServerTimedBundleMgr> ServerTimedBundles;
    Ref<Component_NGUI_ManualTimedOffer> ManualTimedOffer;
    Ref<Component_Land2TimedOffer> Land2TimedOfferButton;
    Ref<Node> DailyPassHudButton, AdHudButton;
    // Beside the shops' buttons, for those whose stores are full.
    Ref<Component_NGUI_UITransition> Obj_EggButtonSpendBannerTransitioner,
        Obj_BuildButtonSpendBannerTransitioner;
    Ref<Component_NGUI_UITransition> CloudDungeon_LockInfoPanel_Transitioner;
    // Only while an event is played.
    Ref<Component_NGUI_EventBar> EventProgressBar;
    Ref<Node> CountdownClock, GachaButton;

    void Awake() override;
    void OnDestroy() override;
    void Update() override;
    void ShowLanguage() override;
    static void Describe(Fields<InLevel_UIEventHandler>& fields);

    // ---- The level's way ----
    /// The board stands.
    void CurrentLevelReady();
    /// The victory needs the room.
    void HideNonLevelWinUI();
    /// The guide tells what wins the level: at its start, or else after each tip.
    static void ShowRaziHudQuestDialog();
    static void OnTomeTipFinish();
    void HideHomeUI();
    void ShowHomeUI();

    // ---- Buttons ----
    /// The points to spend, or all that were ever earned.
    void ClickPoint();
    void StarTallyTapped();
    void ResetLevelCamera();
    void ResetLootOrb();  // lines the bubbles up
    void ExitLevelClicked();
    void DevConsoleButtonClicked();  // on no player's screen
    /// The two looks of the button that sells.
    static void ShowTrashcanPanel();

    /// Strong enough for company.
    static bool IsFriendModeRequirementMet();
    static bool ShouldAutoShowCampProfileUI() { return false; }

    // Without a screen nothing is shown.
    /// A headline on the thread, for a moment.
    static void ShowBanner(const std::string& text);
    static bool IsBannerShown();
    /// A popup or the shop has a ribbon of its own.
    static void HideBanner();
    /// The same with fireworks.
    static void ShowVictoryAnimation(const std::string& text);
    /// The player names his first dragon after it, once in his life.
    static void PlayFirstDragonAnimation();
    /// The face of the camp, from now on.
    static void SetHeadIcon(const std::string& head);
    /// There is nothing to do in the camp: that, and the way to the map.
    static void ShowDragonsAsleep();
    /// Coins and stone have one.
    static void ShowSpendBanner(CurrencyID currency);
    /// He is about to spend it.
    static void HideSpendBanner(CurrencyID currency);
    /// What lifts the fog, and how much of it is done.
    static void TryShowFogGoalInfoPanel(Ref<Component_FogArea> area);
    /// The camp's second land, which is sold.
    static void ShowPremiumLand2TimedOffer(bool isGoalComplete);
    /// That the fog waits for a key.
    static void ShowCloudDungeonLockPanel();

    // ---- Goals (InLevel_UIEventHandler_Goals.cpp) ----
    static void GoalProgressedButNotComplete(Ref<Goal> goal);
    /// The star is shown after the delay, then its reward drops and the chain's next goal opens.
    static void CompleteGoal(Ref<Goal> goal, float delay);
    /// Those that are open now, and how they stand.
    static void ShowGoals();

    // ---- A live event (InLevel_UIEventHandler_Events.cpp) ----
    /// Whether one is played now.
    bool IsInEvent() const { return _isEvent; }
    /// In an event's level it opens once so much land is alive.
    static bool IsShopUnlocked();
    /// The event's bar was tapped.
    void ToggleEventInfoPanel();
    void GachaButton_Pressed();
    // Buttons of score puzzles, which no event has any more: developers read so.
    void BoosterShovel_Pressed();
    void BoosterBomb_Pressed();
    void BoosterSwapper_Pressed();
    /// Asked once a second, while an event is played.
    void AddEventStatusChecker(IEventStatusChecker* checker) { _statusCheckers.push_back(checker); }
    void RemoveEventStatusChecker(IEventStatusChecker* checker) { std::erase(_statusCheckers, checker); }

private:
    void WatchEvents();
    static void TellDeprecated();
    Task<> EventStatusChecker();
    void UpdateEventUIState(bool force);
    void CheckHealedCellsTriggers();

    std::vector<IEventStatusChecker*> _statusCheckers;
    bool _isEvent = false, _initialCheck = true;
    bool _wasShopUnlocked = true;  // at the last check
    bool didShowRaziHudQuestDialog = false;

    static Ref<Component_NGUI_UITransition> SpendBanner(CurrencyID currency);
    void UpdatePoint();
    void SetHomeUIVisible(bool isVisible);
    void OnPotentialMatch(Ref<DrawnObject> object, int count);
    void OnClearMatch(Ref<DrawnObject> object);
};
