#pragma once
#include "creatures/Being.h"
#include "engine/core/Task.h"

ENUM(MonsterTypeID, NONE, RANDOM, Normal, Harvester, Builder, Zoomer, Defender, Worker, Trophy, Miner,
     Attacker, Matcher, Bomber, Alchemist, Healer, TreasureHunter)

/// A breed of dragons at one age: a row of the table "Data_MonsterDefine".
class MonsterDefinition : public BeingDefinition {
public:
    static constexpr float k_fastSpeedMultiplierOnWalkSpeed = 2;

    MonsterTypeID MonsterType = MonsterTypeID::NONE;
    bool Harvests = false;  // by itself
    float HarvestSpeedMultiplier = 1, BuildSpeedMultiplier = 1;
    int WorkCapacity = 0;  // its errands in the camp before it must sleep

    static Task<> LoadMonsterDefs(int rowsPerFrame);
    std::string InfoPanelHeadlineText() const override;
    std::string GetMonsterTypeLocalizedString() const;
    static void Describe(Fields<MonsterDefinition>& fields);
    const FieldList& Columns() const override { return FieldsOf<MonsterDefinition>(); }
};
