#include "objects/farm/WorkDefinition.h"

#include "data/RowReader.h"
#include "engine/core/Log.h"
#include "engine/text/Numbers.h"
#include "loot/LootAdsDefinition.h"

namespace {
OrderDefinition::Goods Draw(const std::string& group) {
    Ptr<LootAdsDefinition> loot = LootAdsDefinition::Find(group);
    return loot ? loot->Prob().value_or(OrderDefinition::Goods()) : OrderDefinition::Goods();
}
/// For groups whose items aren't objects.
std::string DrawOne(const std::string& group) {
    for (const auto& item : Draw(group)) return item.key;
    return "";
}
}  // namespace

void OrderDefinition::Describe(Fields<OrderDefinition>& fields) {
    using T = OrderDefinition;
    fields.Add("ID", &T::Id).Add("Loot ID", &T::lootId).Add("RewardType", &T::rewardType);
    fields.Add("RewardValueType", &T::rewardValueType).Add("RewardValue", &T::rewardValue);
}
void OrderDefinition::Load() {
    All().Clear();
    for (const ExcelRow& row : ExcelTextDatabaseLoader(ExcelTextDatabase::kOrder)) {
        auto order = ReadRow<OrderDefinition>(row);
        All().Add(order.Id, order);
    }
}
OrderDefinition::Goods OrderDefinition::DrawGoods() const {
    return Draw(lootId);
}

void WorkDefinition::Describe(Fields<WorkDefinition>& fields) {
    using T = WorkDefinition;
    fields.Add("ID", &T::Id).Add("OrderID", &T::QuestId).Add("OrderLootID", &T::QuestIdLoot);
    fields.Add("VezID", &T::VezId).Add<&T::WorkTime>();
    fields.Add<&T::ResourceType>().Add<&T::ResourceCost>();
    fields.Add<&T::GemsCost>().Add("AdsTime1", &T::Ads2).Add("AdsTime2", &T::Ads12);
    fields.Add("AdsTime3", &T::Ads48).Add("AdsTime4", &T::AdsMax);
    fields.Add("On Tap: Num Taps", &T::OnTapNumRangeI).Add("On Tap: Create", &T::CreateOnTap);
    fields.Add("On Tap: Use Loot Orb", &T::OnTapUseLootOrb);
    fields.Add("On Tap: Creation Count", &T::OnTapCreationCnt);
    fields.Add("Lifetime / Tap / Harvest: On Die", &T::DeathLoot);
}
void WorkDefinition::Load() {
    All().Clear();
    for (const ExcelRow& row : ExcelTextDatabaseLoader(ExcelTextDatabase::kWorkData)) {
        auto work = ReadRow<WorkDefinition>(row);
        All().Add(work.Id, work);
    }
}

std::string WorkDefinition::ChooseOrder() const {
    return QuestIdLoot.empty() ? std::string(QuestId) : DrawOne(QuestIdLoot);
}

int WorkDefinition::DrawFilmSeconds(double timeRemaining) const {
    constexpr int k_hour = 3600;
    const std::string& group = timeRemaining <= 2 * k_hour    ? Ads2
                               : timeRemaining <= 12 * k_hour ? Ads12
                               : timeRemaining <= 48 * k_hour ? Ads48
                                                              : AdsMax;
    int seconds = TryParse<int>(DrawOne(group)).value_or(0);
    if (seconds > 0) return seconds;
    LogError("[工作观看广告]没有找到对应的广告减少时间的配置,减少1小时" + Id);
    return k_hour;
}
