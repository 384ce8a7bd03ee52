#include "creatures/MonsterDefinition.h"

#include "data/ExcelTextDatabase.h"
#include "data/RowReader.h"
#include "engine/core/Waits.h"
#include "engine/text/Localization.h"

Task<> MonsterDefinition::LoadMonsterDefs(int rowsPerFrame) {
    int read = 0;
    for (const ExcelRow& row : ExcelTextDatabaseLoader(ExcelTextDatabase::kMonsterDefine)) {
        if (!row["Prefab"].HasValue()) continue;
        auto kind = std::make_unique<MonsterDefinition>();
        kind->LoadRowBaseData(row);
        kind->FastSpeed = kind->WalkSpeed * k_fastSpeedMultiplierOnWalkSpeed;
        kind->Type = MatchObjectDefinitionTypeID::Monster;
        kind->RequiresCellPlacement = false;
        kind->ImmuneToDeathComponent = true;
        AddDefinitionToDictionary(std::move(kind));
        if (++read % rowsPerFrame == 0) co_await NextFrame();
    }
}

void MonsterDefinition::Describe(Fields<MonsterDefinition>& fields) {
    using M = MonsterDefinition;
    fields.Inherit<MatchObjectDefinition>();
    fields.Add<&M::Harvests>().Add("Harvest Multiplier", &M::HarvestSpeedMultiplier);
    fields.Add("Walk Speed", &M::WalkSpeed).Add("Carry Speed", &M::CarrySpeed).Add("Type", &M::MonsterType);
    fields.Add("Work Capacity", &M::WorkCapacity).Add("Build Multiplier", &M::BuildSpeedMultiplier);
}

std::string MonsterDefinition::InfoPanelHeadlineText() const {
    std::string headline = BeingDefinition::InfoPanelHeadlineText();
    return MonsterType == MonsterTypeID::Normal ? headline : headline + " " + GetMonsterTypeLocalizedString();
}

std::string MonsterDefinition::GetMonsterTypeLocalizedString() const {
    using T = MonsterTypeID;
    for (T known : {T::Harvester, T::Builder, T::Zoomer, T::Defender, T::Worker, T::Trophy})
        if (MonsterType == known) return Localization::Get("Script/DragonType_" + EnumText(known));
    return {};
}
