#pragma once
#include <string>

#include "engine/core/Component.h"
#include "engine/core/Shared.h"
#include "engine/core/Task.h"

class Component_NGUI_UITransition;
class LevelData;
class MapLocationDefinition;
class UiLabel;
class UiWidget;

/// What a level is about, before it is played: its stars and records, what it gives, and what it costs.
class Component_NGUI_LevelInfoPanel : public Component {
public:
    /// The additional cost comes on top of the level's own.
    void ShowForLevel(const std::string& levelId, int additionalCost);
    /// Empty while the panel is hidden.
    std::string GetCurrentLevelID() const;
    bool IsShowingFor(const std::string& levelId) const;
    void UpdateLevelInfo();
    int GetCost() const;

    void PlayLevelButtonClicked();
    void ResetLevelSaveFile();
    void Close();

    Ref<UiWidget> CameraScreenOffsetWidthMarker;  // as wide as what the panel covers of the map

    static void Describe(Fields<Component_NGUI_LevelInfoPanel>& fields);

private:
    Task<> AskAndReset();
    void SetCost(int cost);

    std::string m_currentLevelID;
    Shared<MapLocationDefinition> m_currentLocation;  // none for one that is opened from the camp
    int additionalCost = 0;

    Ref<Component_NGUI_UITransition> Transitioner;
    Ref<UiLabel> Label_LevelName, Label_CampName, Label_BestTime, Label_HighScore;
    Ref<UiLabel> Label_PlayButtonText, Label_PlayButtonText_NoEnergyRing, Label_EnergyCost;
    Ref<Node> EnergySpriteObj, ResetBtn;
};
