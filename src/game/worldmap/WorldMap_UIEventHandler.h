#pragma once
#include <string>

#include "engine/core/Task.h"
#include "foundation/Singleton.h"

class Component_CurrencyBar;
class Component_NGUI_LevelInfoPanel;
class UiLabel;
class WorldMapLocation;

/// What surrounds the world map: balances, stars, the level's panel, and buttons to other screens.
class WorldMap_UIEventHandler : public Singleton<WorldMap_UIEventHandler> {
public:
    // ---- Its parts, set by the scene ----
    Ref<Component_NGUI_LevelInfoPanel> LevelInfoPanelScript;
    Ref<WorldMapLocation> Location_Home;
    Ref<Node> CampLevelMarker, CampLevelArrow, CampUIButtonArrow, VarorLevelArrow;
    Ref<Node> DailyPassHudButton;
    Ref<Component_CurrencyBar> Bar_Energy;

    struct Statics {
        bool needShowRate = false;  // ratings could be requested here; this isn't used
    };
    static Statics& S() { return Static<Statics>(); }

    void Start() override;
    /// Call it when stars were added, or another save was loaded.
    void UpdateUI();
    /// Points at the guide's level, and at a camp that is open but was never visited.
    void ShowArrows(bool atGuide);
    /// Points to what waits in the camp, once that is open.
    void ShowWayToCamp();
    /// The guide covers the arrow's corner. Afterwards it only returns on his own map, where nothing else
    /// points to the camp.
    Task<> HideWayWhileGuideSpeaks();
    void HideArrowsAt(const std::string& levelId);

    void CampButtonClicked();
    void SkipToLastLevelButtonClicked();
    static void Event_GenericConnection_Fail();
    void ResolutionButtonClicked();
    void Event_StarCountPressed();
    /// Shows how many the player has, and how many there are.
    static void ExplainStars();
    void WatchRewardedVideoButtonClicked() { OfferChalice(); }
    /// Offers a chalice for a film.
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
