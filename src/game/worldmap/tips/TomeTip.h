#pragma once
#include <string>

#include "engine/core/Callback.h"
#include "engine/core/List.h"
#include "engine/core/Map.h"
#include "engine/core/Ptr.h"
#include "engine/core/Static.h"
#include "engine/core/Task.h"
#include "ui/BouncingArrow.h"

class Component_TomeTipObj;
enum class CinematicsTiming : int;

/// Tips that the game itself shows. The name is the tip's id.
ENUM(GameTipTypeID, NONE, Tip_InfoBar, Tip_ImmovableObjects, Tip_NonMatchingObjects, Tip_EvilFog,
     Tip_ManySleep, Tip_AllAsleep, Tip_WakeTest_AllAsleep, Tip_WakeTest_SendToSleepButton,
     Tip_WakeTest_WakeButton, Tip_DragonsChill, Tip_CoinsFull, Tip_StoneFull, Tip_DragonBook, Tip_LandFull,
     Tip_StoneCollected, Tip_ScreenDragLock, Tip_QuestGiver, Tip_Challenge_Levels_Shop, Tip_DoubleTap,
     Tip_FirstUnfog, Tip_Challenge_Stage1, Tip_Challenge_Stage2, Tip_Challenge_Stage3, Tip_EggBank, Tip_Home,
     Tip_DragonStays, Tip_MapCamp, Tip_NoBed, Tip_HealLand)

/// A page of a tip.
struct TomeTipStep {
    std::string m_locKey_header;  // empty keeps the previous page's
    std::string m_locKey_body;
    std::string speaker, focalObject;  // templates, whose pictures are shown beside the text
    HelpArrowTypeID ArrowID = HelpArrowTypeID::NONE;

    std::string Text() const;
};

/// Something that one of the guides explains. Players accompanied by the guide get the same tips, except for
/// those that a second table replaces or adds.
class TomeTip {
public:
    /// Dragons pick these on a double tap, as one of the tips teaches.
    static constexpr const char* k_doubleTapFlowers[] = {"Dreamflower_2", "Dreamflower_3"};

    std::string ID;
    std::string m_showInWorldMapAfterLevel;
    std::string m_cinematicsID;  // plays before or after it
    List<TomeTipStep> Steps;
    bool AutoWin = false, OnlyOnce = false, LockInput = false, DeleteOnDone = false,
         ForceEvenIfTutorialIsOff = false;

    // ---- Showing one. Each returns whether it is shown ----
    static bool ShowGameTip(GameTipTypeID tip);
    static bool ShowDialog(const std::string& id);
    /// Even if the player has read it.
    static bool ShowAgain(const std::string& id);
    /// The tip for the map after a level was won for the first time. Returns whether there is one.
    static bool ShowAfterLevel(const std::string& levelId);
    struct Request {
        Ref<Component_TomeTipObj> object;  // that was tapped to open it
        bool isManual = false;             // requested by the player, so shown even if tutorials are off
        bool withCinematic = true;
    };
    bool Show(const Request& request);
    /// Whether one covers the level.
    static bool AnyTutorialShowing();
    /// None for an unknown id.
    static Ptr<TomeTip> Find(const std::string& id);

    // ---- While it is shown ----
    const TomeTipStep& CurrentStep() const { return Steps[m_page]; }
    int PageNumber() const { return m_page + 1; }
    std::string Header() const;
    void Advance();
    void GoBackOnePage();
    void TomeTipFinishedShowing();
    bool DialogComplete = false;
    bool EverViewed = false;  // was read to the end
    bool MayBeShown() const;

    // ---- All of them ----
    struct Statics {
        Map<std::string, TomeTip> tipsRegular, tipsRerar;
        List<std::string> TipsShownBefore;  // read to the end, in this order
        Ref<Component_TomeTipObj> s_mostRecentTomeTipObjectComponent;
    };
    static Statics& S() { return Static<Statics>(); }
    static Map<std::string, TomeTip>& Tips();
    static void Register();
    /// For players who want to be told everything again.
    static void ResetAllProgress();

private:
    static Task<> LoadTipsSingle();
    static void UpdateEverViewed();
    bool TryStartCinematic(CinematicsTiming timing, Callback<void()> onComplete);
    void Report() const;
    void RememberAsShown();

    std::string m_locKey_header;  // the current one
    int m_page = 0;
};
