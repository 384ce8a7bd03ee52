#include "save/records/ShopRecords.h"

#include "core/app/Faults.h"
#include "core/services/ServiceLocator.h"
#include "save/store/IPersistencyService.h"

void SaveData_DailyPass::BeginAnew(const std::exception& error) {
    ReportFault(error, "Failed to load Daily Pass data. Filling with defaults.");
    DateTime now = DateTime::UtcNow();
    *this = {.GemsPerDay = 25, .TotalDaysStartedWith = 30, .DaysLeftToCollect = 30};
    CreationTime = LastCollectedTime = LastUpdatedTime = EndTime = now;
}

DateTime SaveData_DailyPass::TimeOf(int64_t ticks, bool isUtc) {
    try {
        return isUtc ? DateTime(ticks, DateTime::Kind::Utc) : DateTime(ticks, DateTime::Kind::Local).ToUtc();
    } catch (const RangeError&) {
        return DateTime(0, DateTime::Kind::Utc);
    }
}

std::string SaveData_Shop::GetIndicatorFromDB() {
    auto* store = ServiceLocator::Instance().TryGetService<IPersistencyService>();
    return store ? store->GetString("IAP_BILLING_INDICATOR") : "";
}
