#pragma once
#include <string>

#include "engine/core/Task.h"
#include "foundation/Singleton.h"

class Component_CurrencyBar;
class Component_NGUI_LevelInfoPanel;
class UiLabel;
class WorldMapLocation;

/// What stands round the world map: balances, stars, the level's panel, and the ways to other screens.
class WorldMap_UIEventHandler : public Singleton<WorldMap_UIEventHandler> {
public:
    // ---- Its parts, set by the scene ----
    Ref<Component_NGUI_LevelInfoPanel> LevelInfoPanelScript;
    Ref<WorldMapLocation> Location_Home;
    Ref<Node> CampLevelMarker, CampLevelArrow, CampUIButtonArrow, VarorLevelArrow;
    Ref<Node> DailyPassHudButton;
    Ref<Component_CurrencyBar> Bar_Energy;

    struct Statics {
        bool needShowRate = false;  // the player could be asked what he thinks of the game; nobody does
    };
    static Statics& S() { return Static<Statics>(); }

    void Start() override;
    /// After stars came, or another save.
    void UpdateUI();
    /// At the guide's level, and at a camp that is open and was never visited.
    void ShowArrows(bool atGuide);
    /// To what waits in the camp, once that is open.
    void ShowWayToCamp();
    /// He sits on that corner. Then it is shown again on his own map, where nothing else points at the camp.
    Task<> HideWayWhileGuideSpeaks();
    void HideArrowsAt(const std::string& levelId);

    void CampButtonClicked();
    void SkipToLastLevelButtonClicked();
    static void Event_GenericConnection_Fail();
    void ResolutionButtonClicked();
    void Event_StarCountPressed();
    /// How many the player has, of how many there are.
    static void ExplainStars();
    void WatchRewardedVideoButtonClicked() { OfferChalice(); }
    /// A chalice for a film.
    static void OfferChalice();
    /// Whether there is room for one more.
    static bool IsChaliceUnderThreshold(int amount);
    void Update() override { UpdateRewardedVideoButton(); }

    static void Describe(Fields<WorldMap_UIEventHandler>& fields);

private:
    bool IsCampOpen() const;
    void UpdateRewardedVideoButton();

    Ref<Node> rewardedVideoButton;
    Ref<UiLabel> Label_StarCount;
};
