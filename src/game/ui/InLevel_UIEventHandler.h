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
class Component_NGUI_GoalProgressPopup;
class Component_NGUI_UITransition;
class DrawnObject;
class Goal;
class HUD_Button_Discovery;
class UiLabel;
class UiSprite;
enum class CurrencyID : int;

/// The screen over a level: its parts, and what it shows when something happens on the board. It is in the
/// template "Level_HUD", as are places for each of these parts.
class InLevel_UIEventHandler : public Singleton<InLevel_UIEventHandler>, public IFollowsLanguage {
public:
    void Awake() override;
    void OnDestroy() override;
    void Update() override;
    void ShowLanguage() override;
    static void Describe(Fields<InLevel_UIEventHandler>& fields);

    // ---- The level's course ----
    /// Call it when the board is ready.
    void CurrentLevelReady();
    /// Makes room for the victory.
    void HideNonLevelWinUI();
    /// The guide says what wins the level: when it starts, or after each tip.
    static void ShowRaziHudQuestDialog();
    static void OnTomeTipFinish();

    // ---- What it can show. Without a screen nothing is shown ----
    /// Briefly shows a headline on the thread.
    static void ShowBanner(const std::string& text);
    static bool IsBannerShown();
    /// For popups and the shop, which have their own ribbon.
    static void HideBanner();
    /// The same with fireworks.
    static void ShowVictoryAnimation(const std::string& text);
    /// Players name their first dragon after it, only once.
    static void PlayFirstDragonAnimation();
    /// Sets the camp's face.
    static void SetHeadIcon(const std::string& head);
    /// Says that there is nothing to do in the camp, and points to the map.
    static void ShowDragonsAsleep();
    /// Only for coins and stone.
    static void ShowSpendBanner(CurrencyID currency);
    /// The player is about to spend that currency.
    static void HideSpendBanner(CurrencyID currency);
    /// Shows what lifts the fog, and the progress towards that.
    static void TryShowFogGoalInfoPanel(Ref<Component_FogArea> area);
    /// Says that the fog needs a key.
    static void ShowCloudDungeonLockPanel();
    /// The two versions of the sell button.
    static void ShowTrashcanPanel();

    /// Whether the camp is strong enough for friends.
    static bool IsFriendModeRequirementMet();
    static bool ShouldAutoShowCampProfileUI() { return false; }

    // ---- Goals (InLevel_UIEventHandler_Goals.cpp) ----
    static void GoalProgressedButNotComplete(Ref<Goal> goal);
    /// Shows the star after the delay, then drops its reward. The chain's next goal waits for a tap.
    static void CompleteGoal(Ref<Goal> goal, float delay);
    /// Shows the open goals and their progress.
    static void ShowGoals();

    // ---- A live event ----
    /// Whether one is being played. Its counters replace the chalices and the points.
    bool IsInEvent() const { return _isEvent; }
    /// Its shop opens as soon as more than that many cells are alive.
    void SetInEvent(bool isInEvent, int cellsForShop);
    static bool IsShopUnlocked();

    // ---- On the floor above: commerce/premium/InLevel_UIEventHandler_Offers.cpp ----
    /// The offer for the camp's second land.
    static void ShowPremiumLand2TimedOffer(bool isGoalComplete);

    // ---- Buttons that no template has now ----
    void DevConsoleButtonClicked();  // not on players' screens
    // Buttons of score puzzles, which no longer exist in any event: tells developers so.
    void BoosterShovel_Pressed();
    void BoosterBomb_Pressed();
    void BoosterSwapper_Pressed();

    // ---- Parts that others use, set by the scene ----
    Ref<Node> hudContainer, infoPanelContainer;  // the player can hide them
    Ref<Node> objectiveDisc;                     // what wins the level, for players without the guide
    Ref<Component_NGUI_Button_ScrollLock> ScrollLockButton;
    List<Ref<Node>> GoalButtons_Empty;  // for each goal, its tag
    List<Ref<Component_NGUI_GoalProgressPopup>> GoalProgressPopups;
    Ref<UiLabel> HeadlineGeneric_Label;
    Ref<Component_CurrencyBar> Bar_Coins, Bar_Stone, Bar_Premium, Bar_Energy;
    Ref<Node> ScorePointsFlyTarget;
    Ref<Component_NGUI_EggBankButton> Egg_Bank;
    Ref<HUD_Button_Discovery> DiscoveryHudButton;
    Ref<Node> DailyPassHudButton, AdHudButton;
    // Next to the shops' buttons, for currencies whose stores are full.
    Ref<Component_NGUI_UITransition> Obj_EggButtonSpendBannerTransitioner,
        Obj_BuildButtonSpendBannerTransitioner;

private:
    static constexpr float k_zoomAtStart = 7;

    void HideHomeUI();
    void ShowHomeUI();
    void SetHomeUIVisible(bool isVisible);
    /// Switches between the available points and all that were ever earned.
    void ClickPoint();
    void UpdatePoint();
    void StarTallyTapped();
    void ResetLevelCamera();
    void ResetLootOrb();  // lines the bubbles up
    void ExitLevelClicked();
    static void TellDeprecated();

    static Task<> ShowStar(Ref<Goal> goal, float delay);
    static Ref<Component_NGUI_UITransition> SpendBanner(CurrencyID currency);
    void OnPotentialMatch(Ref<DrawnObject> object, int count);
    void OnClearMatch(Ref<DrawnObject> object);

    bool _isEvent = false;
    int m_cellsForShop = 0;  // in an event
    bool didShowRaziHudQuestDialog = false;

    // ---- Its other parts ----
    Ref<Node> m_showHomeUIButton;  // shown while `HideHomeUI` has hidden the rest
    List<Ref<Node>> HomeButtons;   // only for camps
    List<Ref<Node>> m_hiddenOnceWon;
    Ref<Node> raziHud;  // the guide, if the player wants him
    Ref<ComponentNGUIButtonCameraFreeView> CameraFreeViewLockButton;
    Ref<CompleteLevelQuicklyButton> Obj_CompleteLevelQuick;
    Ref<Node> Obj_HomeArea_ExitToWorldButton, Obj_NormalLevel_ExitButton;
    Ref<UiLabel> ScoreLabel, ScoreLabel_PointsAmount;
    Ref<Node> StarTally_Obj;
    Ref<UiLabel> StarTally_Label;
    Ref<Component_NGUI_UITransition> StarTally_RaysTransitioner;
    Ref<UiSprite> headIcon;
    List<Ref<Node>> GoalButtons_Full;  // for each goal, its star
    Ref<Component_FirstDragonAnimation> firstDragonAnim;
    Ref<Component_NGUI_UITransition> HeadlineGeneric_Transitioner;
    Ref<Component_NGUI_UITransition> Headline_DragonsAsleep_WorldMapArrowReminder;
    Ref<Component_Land2TimedOffer> Land2TimedOfferButton;
    Ref<Component_NGUI_UITransition> CloudDungeon_LockInfoPanel_Transitioner;
};
