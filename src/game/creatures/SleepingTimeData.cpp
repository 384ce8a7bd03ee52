#include "creatures/SleepingTimeData.h"

#include <algorithm>
#include <vector>

#include "data/RowReader.h"

using Data = SleepingTimeData;

namespace {
struct Loaded {
    std::vector<Data> _sleepingTimeData;
};
const std::vector<Data>& Rows() {
    return Static<Loaded>()._sleepingTimeData;
}
int CapacityOf(const Data& row, WorkCapacityVariant variant) {
    switch (variant) {
        case WorkCapacityVariant::VeryLow: return row.VeryLowActionCount;
        case WorkCapacityVariant::Low: return row.LowActionCount;
        case WorkCapacityVariant::Mid: return row.MidActionCount;
        case WorkCapacityVariant::High: return row.HighActionCount;
    }
    return 0;
}
}  // namespace

void Data::Describe(Fields<Data>& fields) {
    fields.Require("STAR AMOUNT", &Data::StarThreshold);
    fields.Require("VERY LOW ACTION COUNT", &Data::VeryLowActionCount)
        .Require("LOW ACTION COUNT", &Data::LowActionCount)
        .Require("MID ACTION COUNT", &Data::MidActionCount)
        .Require("HIGH ACTION COUNT", &Data::HighActionCount);
    fields.Require("LOW SLEEP TIME", &Data::LowSleepingTime)
        .Require("MID SLEEP TIME", &Data::MidSleepingTime)
        .Require("HIGH SLEEP TIME", &Data::HighSleepingTime);
    fields.Require("VERY LOW COST", &Data::VeryLowGemSkipCost).Require("LOW COST", &Data::LowGemSkipCost);
    fields.Require("MID COST", &Data::MidGemSkipCost).Require("HIGH COST", &Data::HighGemSkipCost);
}

void Data::LoadData() {
    auto& rows = Static<Loaded>()._sleepingTimeData;
    rows.clear();
    for (const ExcelRow& row : ExcelTextDatabaseLoader(ExcelTextDatabase::kSleepTime))
        rows.push_back(ReadRow<Data>(row));
}

const Data& Data::GetDataAtLevel(int starCount) {
    static const Data none;
    if (Rows().empty()) return none;
    for (const Data& row : Rows())
        if (row.StarThreshold > starCount) return row;
    return Rows().back();
}
int Data::GetSleepingTimeAtStarCount(int starCount, SleepingTimeVariant variant) {
    const Data& row = GetDataAtLevel(starCount);
    switch (variant) {
        case SleepingTimeVariant::Low: return row.LowSleepingTime;
        case SleepingTimeVariant::Mid: return row.MidSleepingTime;
        case SleepingTimeVariant::High: return row.HighSleepingTime;
    }
    return 0;
}
int Data::GetBaseWorkCapacityAtStarCount(int starCount, WorkCapacityVariant variant) {
    return CapacityOf(GetDataAtLevel(starCount), variant);
}
int Data::GetBaseWorkCapacityAtMasteryLevel(int masteryLevel, WorkCapacityVariant variant) {
    if (Rows().empty()) return 0;
    return CapacityOf(Rows()[size_t(std::clamp(masteryLevel, 0, int(Rows().size()) - 1))], variant);
}
int Data::GetGemSkipCost(int starCount, WorkCapacityVariant variant) {
    const Data& row = GetDataAtLevel(starCount);
    switch (variant) {
        case WorkCapacityVariant::Low: return row.LowGemSkipCost;
        case WorkCapacityVariant::Mid: return row.MidGemSkipCost;
        case WorkCapacityVariant::High: return row.HighGemSkipCost;
        default: return row.VeryLowGemSkipCost;
    }
}

Data::Mastery Data::GetMasteryLevelDataFromStarCount(int starCount) {
    Mastery mastery;
    int reached = 0;
    for (const Data& row : Rows()) {
        if (row.StarThreshold > starCount) {
            mastery.pointsInTier = row.StarThreshold - reached;
            break;
        }
        reached = row.StarThreshold;
        ++mastery.masteryLevel;
    }
    mastery.progressInTier = starCount - reached;
    return mastery;
}
