#include "worldmap/WorldMapManager.h"

#include "core/game/Game.h"
#include "data/ConfigMgr.h"
#include "data/FileUtils.h"
#include "engine/core/JsonCodec.h"
#include "engine/core/Map.h"
#include "engine/core/Static.h"
#include "engine/files/Files.h"
#include "level/Level.h"
#include "loot/Currencies.h"
#include "save/records/LevelStatsRecord.h"
#include "services/AnalyticsTypes.h"
#include "services/ZoAnalyticsHelper.h"
#include "text/ScriptLocalization.h"
#include "ui/GuiManager.h"
#include "ui/popups/ModalGenericDefinition.h"
#include "ui/popups/PopupManager.h"

namespace {
struct LoadedWorlds {
    Map<std::string, bool> _levelLoaded;
};
}  // namespace

Task<> WorldMapManager::TryLoadLevels(std::string worldName) {
    auto& loaded = Static<LoadedWorlds>()._levelLoaded;
    if (loaded.Get(worldName)) co_return;
    std::string file = worldName + ".json";
    auto levels =
        FromJsonText<std::vector<std::string>>(Files::Read(FileUtils::Instance()->GetFilePath(file)));
    if (!levels) throw FormatError(file + " is no list of levels");
    co_await ConfigMgr::Instance()->LoadWorldMapLevel(*levels);
    loaded.Set(worldName, true);
}

// ---- Into a level ----

namespace {
/// What was left on an older map can't be taken up again. The player hears it, and nothing is charged.
bool WasMapReplaced(const LevelData& level) {
    const std::string& id = level.LevelID;
    if (!Level::LevelSaveFileExists(id) || Level::IsSaveFileMapVersionCurrent(id)) return false;
    if (level.IsAHomeArea) {  // which is mended when it opens
        GuiManager::ErrorMessage("Camp had an unexpected version number: " +
                                 std::to_string(Level::GetSaveFileMapVersion_IfSaveExists(id)) +
                                 ". Expected " + std::to_string(level.MapVersion));
        return false;
    }
    Level::DeleteSaveFileAndBackup(id);
    PopupManager::Show(
        ModalGeneric1ButtonDefinition::Create(ScriptLocalization::Script::Dialog_LevelUpdated_Title(),
                                              ScriptLocalization::Script::Dialog_LevelUpdated_Body()));
    return true;
}

/// Who has left a level in the middle pays more to go on, but never more than fits.
int PriceOf(const LevelData& level, int additiveCost) {
    if (level.EnergyCost() <= 0) return 0;
    int price = level.EnergyCost() + additiveCost;
    if (!Level::LevelSaveFileExists(level.LevelID)) return price;
    return std::min(price + level.Stats().m_timesExitedWithoutEnd,
                    Currencies::S().CurrencyCaps.Get(CurrencyID::Energy));
}
}  // namespace

bool WorldMapManager::TryEnterLevelAndChargeProperEnergyCost(const std::string& levelID,
                                                             uint64_t originItemID, int additiveCost) {
    const LevelData* level = ConfigMgr::Instance()->GetLevels().Get(levelID);
    if (!level) {
        GuiManager::ErrorMessage("there is no level " + levelID);
        return false;
    }
    // Nobody pays for a way that is closed.
    if (Game::S().IsShuttingDown || Game::S().IsChangingScenes || WasMapReplaced(*level)) return false;
    int price = PriceOf(*level, additiveCost);
    if (!Currencies::CanAfford(CurrencyID::Energy, price)) {
        Currencies::ShowNotEnoughEnergyDialog();
        return false;
    }
    if (price > 0) {
        Currencies::Charge(CurrencyID::Energy, price);
        ZoAnalyticsHelper::SendEconSpendEvent(CurrencyID::Energy, EnumEconSpendType::PLAY_LEVEL, levelID,
                                              nullptr, -1, price);
    }
    Game::S().m_levelOriginGUID = originItemID;
    Game::LoadLevel(levelID);
    return true;
}
