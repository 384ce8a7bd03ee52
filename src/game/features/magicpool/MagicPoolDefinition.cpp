#include "features/magicpool/MagicPoolDefinition.h"

#include <algorithm>

#include "core/game/TableValues.h"
#include "data/RowReader.h"
#include "engine/text/Format.h"
#include "engine/text/Localization.h"
#include "engine/text/Numbers.h"
#include "text/ScriptLocalization.h"

void MagicAction::Describe(Fields<MagicAction>& fields) {
    using T = MagicAction;
    fields.Add("ID", &T::Id).Add<&T::ActiveScene>().Add<&T::StartScene>();
    fields.Add<&T::StopScene>().Add<&T::Levels>().Add<&T::DesTitle>();
    fields.Add<&T::DesInfo>().Add<&T::ShowEndPanel>();
    fields.Add("VezPower_Required", &T::VezPowerRequired).Add("Unlock_Required", &T::UnlockRequired);
}
void MagicPoolDefinition::Describe(Fields<MagicPoolDefinition>& fields) {
    using T = MagicPoolDefinition;
    fields.Add<&T::ID>().Add<&T::PoolLimit>().Add("ChargeByAds", &T::ChargeTimeByAds);
    fields.Add("ChargeBySilver", &T::ChargeTimeBySilver).Add<&T::LevelUpCost>();
    fields.Add<&T::UseGoldLeaves>();
}

void MagicPoolDefinition::Load() {
    Statics& all = S() = {};
    for (const ExcelRow& row : ExcelTextDatabaseLoader(ExcelTextDatabase::kMagicPool)) {
        auto pool = ReadRow<MagicPoolDefinition>(row);
        all.Pools.Add(pool.ID, pool);
    }
    all.MinVezPower = TableValues::Get().ForbiddenHarvestVezPower;
    for (const ExcelRow& row : ExcelTextDatabaseLoader(ExcelTextDatabase::kMagicAction)) {
        auto action = ReadRow<MagicAction>(row);
        all.MinVezPower = std::min(all.MinVezPower, action.VezPowerRequired);
        all.Actions.Add(action.Id, action);
    }
}

namespace {
int SecondsOf(const std::string& level) {
    return TryParse<int>(level).value_or(0);
}
}  // namespace
int MagicAction::ShortestSeconds() const {
    return Levels.empty() ? 0 : SecondsOf(Levels.front());
}
int MagicAction::LongestSeconds() const {
    return Levels.empty() ? 0 : SecondsOf(Levels.back());
}
uint8_t MagicAction::IdByte() const {
    return uint8_t(1 << std::clamp(SecondsOf(Id), 0, 7));
}

std::string MagicAction::ReasonClosed(int vezPower) const {
    if (vezPower < VezPowerRequired)
        return Format(ScriptLocalization::Script::MP_NeedMorePower(), VezPowerRequired);
    for (size_t i = 0; i + 1 < UnlockRequired.size(); i += 2) {
        auto check = Checks().Find(UnlockRequired[i]);
        if (!check || !(*check)()) return Localization::Get(UnlockRequired[i + 1]);
    }
    return "";
}
