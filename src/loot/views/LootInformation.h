#pragma once
#include <string>
#include <vector>

#include "engine/core/Component.h"
#include "engine/core/Enum.h"
#include "engine/core/Ptr.h"

class LootTable;
class MatchObjectDefinition;
class UiLabel;

/// What something can give, as a list of chances.
struct LootInformation {
    /// Of an object's taps. Empty for one that gives nothing.
    static std::string GetObjectLootInfo(const MatchObjectDefinition& kind);
    /// A line for each thing, with its share of one roll that comes this far so often.
    static void AddLootTable(LootTable& table, std::vector<std::string>& lines, float baseProbability);
};

ENUM(LootInfoType, VICTORY_CHEST_1, VICTORY_CHEST_2, VICTORY_CHEST_3, GENERIC = 9)

/// Explains the loot of what stands beside it. Only where the law asks for that.
class Component_NGUI_LootInfoButton : public Component {
public:
    void Start() override;
    void SetObject(Ptr<MatchObjectDefinition> kind);
    void ShowLootInfo();
    static void Describe(Fields<Component_NGUI_LootInfoButton>& fields);

private:
    void SetData();

    LootInfoType Type = LootInfoType::GENERIC;
    std::string _header, _body;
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
