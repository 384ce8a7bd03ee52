#pragma once
#include <string>
#include <vector>

#include "engine/core/Callback.h"
#include "engine/core/Component.h"
#include "engine/core/Enum.h"
#include "engine/core/Ptr.h"
#include "foundation/Ranges.h"
#include "popups/Component_NGUI_ModalDialog_ThreeButton.h"

class LootTable;
class MatchObjectDefinition;
class UiGrid;
class UiLabel;
struct LiveEventGachaTierRO;

/// A list of the chances of what something can give.
struct LootInformation {
    /// For an object's taps. Empty if it gives nothing.
    static std::string GetObjectLootInfo(const MatchObjectDefinition& kind);
    static std::string GetEggBankMysteryItemLootInfo();
    /// What a mystery contains: one of these, by weight, and how many.
    struct Surprise {
        std::string prefabName;
        int weight = 0;
        RangeI count;
    };
    static std::string GetMysteryLootInfo(const std::vector<Surprise>& surprises);
    /// "12.5% Oak Chest (level 3)"
    static std::string ChanceLine(double share, const MatchObjectDefinition& kind);
    /// Adds a line for each thing with its chance, given the chance that this table is rolled.
    static void AddLootTable(LootTable& table, std::vector<std::string>& lines, float baseProbability);

    // ---- On the floor above, in events/gacha/ and commerce/zozi/ ----
    static std::string GetGachaLootInfo(const LiveEventGachaTierRO& tier);
    static std::string GetZoziMysteryItemLootInfo();
};

ENUM(LootInfoType, VICTORY_CHEST_1, VICTORY_CHEST_2, VICTORY_CHEST_3, GACHA_SMALL, GACHA_MEDIUM, GACHA_LARGE,
     GACHA_EXTRA_LARGE, ZOZI_MYSTERY_ITEM, EGG_BANK_MYSTERY_ITEM, GENERIC)

/// Explains the loot of whatever it is next to. Only shown where the law requires it.
class Component_NGUI_LootInfoButton : public Component {
public:
    void Start() override;
    /// For rows, whose template can't say what they are about. Shows the button if there is loot. Vaults and
    /// Zozi's shop also say how to explain theirs, with a title and a text: only they know it.
    void SetType(LootInfoType type, bool hasLoot,
                 Callback<std::pair<std::string, std::string>()> explain = {});
    void SetObject(Ptr<MatchObjectDefinition> kind);
    void ShowLootInfo();
    static void Describe(Fields<Component_NGUI_LootInfoButton>& fields);

private:
    void SetData();
    void SetTexts(Ptr<MatchObjectDefinition> kind, std::string body);

    LootInfoType Type = LootInfoType::GENERIC;
    Callback<std::pair<std::string, std::string>()> m_explain;
    std::string _header, _body;
};

/// Lists the things that wait in the camp.
class Component_NGUI_ModalLevelLoot : public Component_NGUI_ModalDialog_ThreeButton {
public:
    static void Open();
    void InitFromDefinition(Shared<ModalDialogDefinition> definition) override;
    static void Describe(Fields<Component_NGUI_ModalLevelLoot>& fields);

private:
    Ref<UiLabel> m_labelBody;
    Ref<UiGrid> m_things;
};

/// On the world map: how many things from levels wait in the camp.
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
