#include "events/features/SteamPunkData.h"

#include "data/RowReader.h"
#include "engine/core/JsonCodec.h"
#include "engine/core/Log.h"
#include "engine/core/Static.h"
#include "events/features/UI_FeatureController.h"
#include "level/ConfigMgr.h"
#include "level/LevelData.h"

namespace {
struct Rows {
    Map<int, SteamPointDefinition> Maps;
};
/// Adds the table's captions.
struct Row : SteamPointDefinition {
    static void Describe(Fields<Row>& fields) {
        fields.Add<&Row::ID>().Add<&Row::Prefab>().Add("Steam", &Row::SteamPoint);
        fields.Add<&Row::EggPoint>().Add<&Row::OrbPoint>().Add<&Row::Cost>();
    }
};
/// Values that an event can override.
struct Changes {
    std::optional<SteamPointDefinition> SteamPointDef;
    int MaxChargerCnt = 0;
    std::vector<SteamPunkData::Router> Routers;
    static void Describe(Fields<Changes>& fields) {
        fields.Add<&Changes::SteamPointDef>().Add<&Changes::MaxChargerCnt>().Add<&Changes::Routers>();
    }
};
}  // namespace

void SteamPointDefinition::Describe(Fields<SteamPointDefinition>& fields) {
    using T = SteamPointDefinition;
    fields.Add<&T::ID>().Add<&T::Prefab>().Add<&T::SteamPoint>();
    fields.Add<&T::EggPoint>().Add<&T::OrbPoint>().Add<&T::Cost>();
}
void SteamPunkData::Router::Describe(Fields<Router>& fields) {
    fields.Add<&Router::Cost>().Add<&Router::SteamPoint>();
    fields.Add<&Router::TargetEnum>().Add<&Router::TargetPoint>();
}
void SteamPointDefinition::RegisterTable() {
    ::RegisterTable<Row>(ExcelTextDatabase::kSteamPoint);
    RegisterSettings<Changes>(std::string(ILevelFeature::k_settings) + "SteamPunk");
}

void SteamPointDefinition::LoadSteamPointDefinition() {
    for (const ExcelRow& line : ExcelTextDatabaseLoader(ExcelTextDatabase::kSteamPoint)) {
        auto row = ReadRow<Row>(line);
        Static<Rows>().Maps.Set(row.ID, row);
    }
}

std::optional<SteamPunkData::Config> SteamPunkData::ConfigOf(const ZoLiveEventResponse& event) {
    const std::string* text = event.CustomParameters->UILevelFeaturesConfig.Find("SteamPunk");
    if (!text) return {};
    const LevelData* level = ConfigMgr::Instance()->GetLevels().Get(event.Name);
    if (!level) return {};
    const SteamPointDefinition* point = Static<Rows>().Maps.Find(level->SteamType);
    if (!point) {
        LogError("the price of a charge is missing in " + event.Name);
        return {};
    }
    Config config{*point};
    auto changes = FromJsonText<Changes>(*text, true);
    if (!changes) LogError("the chargers of an event can't be read: " + *text);
    if (changes && changes->SteamPointDef) config.SteamPointDef = *changes->SteamPointDef;
    if (changes && changes->MaxChargerCnt > 0) config.MaxChargerCnt = changes->MaxChargerCnt;
    if (changes) config.Routers = std::move(changes->Routers);
    return config;
}
