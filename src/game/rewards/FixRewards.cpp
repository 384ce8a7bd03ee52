#include "rewards/FixRewards.h"

#include <algorithm>

#include "core/game/GameSettings.h"
#include "core/services/ZoServices.h"
#include "engine/files/Resources.h"
#include "engine/text/Localization.h"
#include "level/ConfigMgr.h"
#include "level/PlayedEvents.h"
#include "rewards/RewardCommands.h"
#include "rewards/ServerRewardMgr.h"
#include "save/engine/ZoSaveLoad.h"
#include "save/records/EventRecords.h"
#include "save/records/LevelRecords.h"
#include "save/store/IPersistencyService.h"

namespace {
struct Fix {
    std::string id, key;  // the key is stored once the player has received it
    const char* term;
    const char* items;  // the settings asset that lists them; null if they come with the reward
};
const Fix k_desert = {"Level_Event_Desert_Fix", "ReceivedEventDesertFixReward", "", "Bonus/EventDesertBonus"};
const Fix k_halloween = {"Level_Event_Halloween_Fix", "ReceivedEventHalloweenFixReward",
                         "Script/HalloweenEventBonusFix", "Bonus/EventHalloweenBonus"};
const Fix k_spin = {"Level_Event_Halloween_Spin_Fix", "ReceivedEventHalloweenSpinFixReward",
                    "Script/HalloweenEventSpinFix", nullptr};
const Fix k_xmas = {"Level_Event_XMas_Fix", "ReceivedEventXMasFixReward", "Script/XmasEventBonusFix",
                    "Bonus/EventXMasBonus"};
const Fix* const k_fixes[] = {&k_desert, &k_halloween, &k_spin, &k_xmas};

constexpr const char* k_halloweenLevel = "Level_Event_Halloween";
const char* const k_prizes[] = {
    "Dragon_Halloween_0", "Halloween_Green_Tree_4", "Dragon_Halloween_0", "Dragon_Halloween_Nest",
    "Dragon_Sun_0",       "Halloween_Green_Tree_5", "Dragon_Sun_Nest",    "Halloween_Camp_GhostCrucible",
    "Dragon_Sun_3_Root",  "Dragon_Halloween_3_Root"};
constexpr size_t k_bestPrize = 9;

struct BonusItems {
    List<RewardData> bouns;
    std::string Descript;

    static void Describe(Fields<BonusItems>& fields) {
        fields.Add<&BonusItems::bouns>().Add<&BonusItems::Descript>();
    }
};

List<std::string>& Received() {
    return GameSettings::S().FixedRewardKeyIDs;
}

/// Older versions kept the keys outside the player's record.
void ConvertKeys() {
    if (GameSettings::S().ConvertedRewardKey) return;
    for (const Fix* fix : k_fixes)
        if (ZoServices::GetDB().GetBool(fix->key)) Received().Add(fix->key);
    GameSettings::S().ConvertedRewardKey = true;
}

/// Levels of old events may be missing from this version.
bool HasLevel(const std::string& id) {
    return ConfigMgr::Instance()->GetLevels().Get(id) != nullptr;
}
/// The event counted one goal too few.
bool LacksLastGoal(const SaveData_Event& event) {
    if (event.m_userReceivedFinalMissionReward) return false;
    auto level = ZoSaveLoad::LoadIfSound<SaveData_Level>(k_halloweenLevel);
    if (!level) return false;
    auto last = std::ranges::find(level->m_goals, "C4.0", &SaveData_Goal::m_localID);
    return last != level->m_goals.end() && !last->m_completed &&
           std::ranges::count(level->m_goals, true, &SaveData_Goal::m_completed) == 9;
}

/// The prizes that should have been doubled, joined by commas.
std::string MissedPrizes(const SaveData_Event& event) {
    if (!event.m_hasUserSeenDoubleOffer || event.m_rewardIds.size() <= k_bestPrize ||
        event.m_rewardIds[k_bestPrize] == k_prizes[k_bestPrize])
        return "";
    std::string names;
    for (size_t i = 0; i < std::min(event.doubleItem.size(), std::size(k_prizes)); ++i)
        if (event.doubleItem[i]) names += (names.empty() ? "" : ",") + std::string(k_prizes[i]);
    return names;
}
}  // namespace

void FixRewards::Register() {
    for (const Fix* fix : k_fixes)
        if (fix->items) RegisterSettings<BonusItems>(fix->items);
}

List<ServerReward> FixRewards::Query() {
    ConvertKeys();
    List<ServerReward> rewards;
    auto add = [&](const Fix& fix, std::string data) {
        if (!Received().Contains(fix.key))
            rewards.Add({fix.id, Localization::Get(fix.term), k_command, data});
    };
    constexpr const char* halloween = "Level_Event_Halloween_20201028";
    if (HasLevel(k_halloweenLevel) && PlayedEvents::IsUserPlayedTheEvent(k_halloweenLevel, halloween)) {
        const auto& events = PlayedEvents::SavedEvents();
        auto event = std::ranges::find(events, halloween, &SaveData_Event::m_eventId);
        if (event != events.end()) {
            if (LacksLastGoal(*event)) add(k_halloween, "");
            std::string prizes = MissedPrizes(*event);
            if (!prizes.empty()) add(k_spin, prizes);
        }
    }
    constexpr const char* k_christmasLevel = "Level_Event_Christmas_2020";
    if (HasLevel(k_christmasLevel) &&
        PlayedEvents::IsUserPlayedTheEvent(k_christmasLevel, "Level_Event_Christmas_20201218"))
        add(k_xmas, "");
    return rewards;
}

void FixRewards::Send(const std::string& id, const std::string& data) {
    auto found = std::ranges::find(k_fixes, id, [](const Fix* fix) { return fix->id; });
    if (found == std::end(k_fixes) || Received().Contains((*found)->key)) return;
    List<RewardData> items;
    if ((*found)->items) {
        auto bonus = Resources::LoadSettings<BonusItems>((*found)->items);
        if (!bonus) throw InvalidOperation(std::string("the package lacks ") + (*found)->items);
        items = bonus->bouns;
    } else {
        for (size_t begin = 0; begin < data.size();) {
            size_t end = std::min(data.find(',', begin), data.size());
            if (end > begin) items.Add({data.substr(begin, end - begin), 1});
            begin = end + 1;
        }
    }
    SendItems(items);
    Received().Add((*found)->key);
}
