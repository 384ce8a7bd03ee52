#pragma once
#include <string>
#include <vector>

#include "engine/core/Component.h"
#include "engine/core/Enum.h"
#include "engine/core/Ptr.h"
#include "popups/Component_NGUI_ModalDialog_ThreeButton.h"

class LootTable;
class MatchObjectDefinition;
class UiGrid;
class UiLabel;
struct LiveEventGachaTierRO;

/// What something can give, as a list of chances.
struct LootInformation {
    /// Of an object's taps. Empty for one that gives nothing.
    static std::string GetObjectLootInfo(const MatchObjectDefinition& kind);
    static std::string GetGachaLootInfo(const LiveEventGachaTierRO& tier);
    static std::string GetZoziMysteryItemLootInfo();
    static std::string GetEggBankMysteryItemLootInfo();
    /// A line for each thing, with its share of one roll that comes this far so often.
    static void AddLootTable(LootTable& table, std::vector<std::string>& lines, float baseProbability);
};

ENUM(LootInfoType, VICTORY_CHEST_1, VICTORY_CHEST_2, VICTORY_CHEST_3, GACHA_SMALL, GACHA_MEDIUM, GACHA_LARGE,
     GACHA_EXTRA_LARGE, ZOZI_MYSTERY_ITEM, EGG_BANK_MYSTERY_ITEM, GENERIC)

/// Explains the loot of what stands beside it. Only where the law asks for that.
class Component_NGUI_LootInfoButton : public Component {
public:
    void Start() override;
    /// For rows, whose template can't say what they are about. Shows it where that has loot.
    void SetType(LootInfoType type, bool hasLoot);
    void SetObject(Ptr<MatchObjectDefinition> kind);
    void ShowLootInfo();
    static void Describe(Fields<Component_NGUI_LootInfoButton>& fields);

private:
    void SetData();
    void SetTexts(Ptr<MatchObjectDefinition> kind, std::string body);

    LootInfoType Type = LootInfoType::GENERIC;
    std::string _header, _body;
};

/// What waits in the camp, thing by thing.
class Component_NGUI_ModalLevelLoot : public Component_NGUI_ModalDialog_ThreeButton {
public:
    static void Open();
    void InitFromDefinition(Shared<ModalDialogDefinition> definition) override;
    static void Describe(Fields<Component_NGUI_ModalLevelLoot>& fields);

private:
    Ref<UiLabel> m_labelBody;
    Ref<UiGrid> m_things;
};

/// On the world map: how many things of levels wait in the camp.
class Component_NGUI_LevelLootWorldButton : public Component {
public:
    void Start() override;
    void Event_Pressed();
    static void Describe(Fields<Component_NGUI_LevelLootWorldButton>& fields);

private:
    void Refresh();

    Ref<UiLabel> m_labelCount;
    int m_count = 0;
};
