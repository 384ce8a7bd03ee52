#include "loot/ChaliceTestManager.h"

#include "core/game/TableValues.h"
#include "core/services/ServiceLocator.h"
#include "data/FCConsts.h"
#include "engine/core/Errors.h"
#include "engine/core/JsonCodec.h"
#include "engine/core/Log.h"
#include "engine/core/Static.h"
#include "save/store/IPersistencyService.h"

namespace {
struct Cached {
    std::optional<ChaliceTestData> chaliceData;
};

ChaliceTestData Read(const std::string& text) {
    ChaliceTestData data;
    JsonReader reader;
    reader.Read(Json::Parse(text), TypeOf<ChaliceTestData>(), &data);
    if (!reader.problems.empty()) throw FormatError(reader.problems[0]);
    return data;
}
}  // namespace

void ChaliceTestData::Describe(Fields<ChaliceTestData>& fields) {
    using T = ChaliceTestData;
    fields.Add<&T::chaliceCap>().Add<&T::startingChaliceCount>();
    fields.Add<&T::chaliceRefreshDurationSeconds>().Add<&T::chaliceCostByLevelId>();
}

Ptr<const ChaliceTestData> ChaliceTestManager::GetChaliceData() {
    std::optional<ChaliceTestData>& data = Static<Cached>().chaliceData;
    if (data) return &*data;
    auto* store = ServiceLocator::Instance().TryGetService<IPersistencyService>();
    std::string text = store ? store->GetString(FCConsts::SETTINGS__KEY__CHALICE_DATA) : "";
    if (text.empty()) return nullptr;
    try {
        return &data.emplace(Read(text));
    } catch (const FormatError& error) {
        LogError(std::string("[CHALICE] Exception while deserialing chalice data: ") + error.what());
        return nullptr;
    }
}

int ChaliceTestManager::GetChaliceCap() {
    int usual = TableValues::Get().BaseEnergyStorage;
    Ptr<const ChaliceTestData> data = GetChaliceData();
    return data ? data->chaliceCap.value_or(usual) : usual;
}

int ChaliceTestManager::GetChaliceStartingCount() {
    constexpr int k_extra = 8;
    int usual = TableValues::Get().BaseEnergyStorage + k_extra;
    Ptr<const ChaliceTestData> data = GetChaliceData();
    return data ? data->startingChaliceCount.value_or(usual) : usual;
}

int ChaliceTestManager::GetChaliceRefreshDurationInSeconds(int defaultDuration) {
    Ptr<const ChaliceTestData> data = GetChaliceData();
    return data ? data->chaliceRefreshDurationSeconds.value_or(defaultDuration) : defaultDuration;
}

int ChaliceTestManager::GetChaliceCostForLevel(const std::string& levelId, int defaultCost) {
    Ptr<const ChaliceTestData> data = GetChaliceData();
    return data ? data->chaliceCostByLevelId.Get(levelId, defaultCost) : defaultCost;
}
