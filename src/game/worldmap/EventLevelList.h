#pragma once
#include <cstdint>

#include "engine/core/List.h"
#include "engine/core/Map.h"
#include "engine/core/Ptr.h"
#include "popups/Component_NGUI_ModalDialog_ThreeButton.h"

class FocalObjectView;
class Goal;
class UiGrid;
class UiLabel;
class UiSprite;

// Things on the board that lead to several levels.

/// Marks such a thing.
class Component_LevelListPanel : public Component {
public:
    std::string Panel;  // the popup that lists its levels
    static void Describe(Fields<Component_LevelListPanel>& fields);
    /// "CustomCall_ShowEventLevelListPanel".
    static void RegisterCall();
};

class EventLevelListDefinition : public ModalDialogDefinition {
public:
    EventLevelListDefinition(const std::string& panel, Map<std::string, int> levels, uint64_t originId)
        : ModalDialogDefinition(panel), levels(std::move(levels)), originID(originId) {}
    const Map<std::string, int> levels;  // by id; kept when the list returns from under another popup
    uint64_t originID;                   // of the thing
};

class EventLevelListPanel : public Component_NGUI_ModalDialog_ThreeButton {
public:
    void InitFromDefinition(Shared<ModalDialogDefinition> definition) override;
    static void Describe(Fields<EventLevelListPanel>& fields);

private:
    Ref<UiGrid> grid;
};

/// A level in the list. It is open once its goal in the camp has been paid for, or if it was ever won.
class ShowLevelPanelBtn : public Component {
public:
    static constexpr int k_priceOfWay = 1;  // chalices, in addition to the level's own price

    void SetLevel(const std::string& levelId, uint64_t originId);
    void ShowPanel();
    static void Describe(Fields<ShowLevelPanelBtn>& fields);

private:
    bool IsOpen() const;
    void ShowLock();

    Ref<UiLabel> m_name;
    Ref<Node> locked;
    List<Ref<UiSprite>> Stars;
    Ref<FocalObjectView> Picture;
    std::string LevelID;
    uint64_t originID = 0;
    Ref<Goal> UnlockGoal;
};

class UnlockIndexDefinition : public ModalDialogDefinition {
public:
    static constexpr const char* k_prefabName = "IndexUnlock";
    explicit UnlockIndexDefinition(Ref<Goal> unlockGoal)
        : ModalDialogDefinition(k_prefabName), goal(unlockGoal) {}
    Ref<Goal> goal;
};

/// A level's three prices, of which the player pays one.
class Component_UnlockLevelIndex : public Component_NGUI_ModalDialog_ThreeButton {
public:
    void OnDestroy() override;
    void InitFromDefinition(Shared<ModalDialogDefinition> definition) override;
    void UnlockByGem();  // coins
    void UnlockByStone();
    void UnlockByGold();       // gems
    void DoUnlockByPremium();  // the same without asking
    void WatchVideo();
    static void Describe(Fields<Component_UnlockLevelIndex>& fields);

private:
    void OnGoal(Ref<Goal> changed);
    void UpdateInfo();

    Ref<Goal> goal;
    Ref<UiLabel> ResourcesGem, ResourcesStone, GoldStone;  // the prices in coins, stone and gems
    List<Ref<UiLabel>> Labels;                             // before them
    Ref<FocalObjectView> Picture;
};
