#include "level/Register.h"

#include "core/game/Game.h"
#include "core/game/SavedParts.h"
#include "engine/script/Console.h"
#include "level/AlarmClocks.h"
#include "level/BringHomeFromEvent.h"
#include "level/BringHomeMenu.h"
#include "level/Component_LevelMeter.h"
#include "level/EnterLevelItems.h"
#include "level/GoalManager.h"
#include "level/Level.h"
#include "level/LevelDataManager.h"
#include "level/LevelGoals.h"
#include "level/challenge/ChallengeDoubled.h"
#include "level/challenge/ZoChallengeLevelController.h"
#include "objects/behaviours/CustomCalls.h"
#include "objects/merge/DrawnObject.h"
#include "rewards/RewardActions.h"
#include "save/engine/SaveLoad.h"
#include "save/records/LevelRecords.h"
#include "save/records/LevelStatsRecord.h"
#include "save/records/PlayerRecord.h"
#include "save/records/ProgressRecords.h"
#include "save/records/TakeHomeRecords.h"
#include "save/records/WorldMapRecord.h"

namespace {
/// The stars reached, and the open goals: "1: B_2 0 / 10, C_1 62 / 120".
std::string DescribeGoals() {
    if (!Game::S().CurrentLevel) return "none";
    const LevelGoals& goals = Game::S().CurrentLevel->Data.Goals();
    std::string text = std::to_string(goals.GetNumStarGoalsComplete()) + ":";
    for (const Shared<Goal>& goal : goals.ActiveStarGoals)
        if (!goal->Complete())
            text += (text.back() == ':' ? " " : ", ") + goal->Data.GoalID + " " + goal->CountLabelText();
    return text;
}
}  // namespace

void RegisterLevels() {
    AddLevelOptions();
    ZoAlarmClockManager::Register();
    RegisterComponent<Component_LevelMeter>();
    RegisterComponent<Component_LevelMeterUI>();
    CustomCalls::Register("CustomCall_EnterLevel", [](Ref<DrawnObject> object, CallDetails) {
        if (object->m_LevelMeterComponent) object->m_LevelMeterComponent->Click();
        return bool(object->m_LevelMeterComponent);
    });
    RegisterComponent<Component_NGUI_BringHomeMenu>();
    RegisterComponent<ZoChallengeLevelController>();
    RegisterComponent<Component_NGUI_ChallengeVictory>();
    RegisterComponent<Component_NGUI_BringHomeMenuItem>();
    RegisterComponent<Component_NGUI_BringHomeFromLevel>();
    BringHomeFromEventDefinition::RegisterCall();
    SaveFileKind::Register<SaveData_LevelStats>("*_stats");
    SaveFileKind::Register<SaveData_HomeStats>("_homeStats");
    SaveFileKind::Register<SaveData_BringHome>("_BringHome");
    SaveFileKind::Register<SaveData_EnterLevelItem>("_EnterLevelItem");
    SaveFileKind::Register<SaveData_Map_World>("*_WorldMap");
    SaveFileKind::Register<SaveData_Level>("");  // the level's name is the whole file name
    LoadScript::Read(LoadScriptID::LevelData, &LevelDataManager::LoadLevelData);
    SavedParts<SaveData_PlayerData>::AddPairs([](auto& saved, auto copy) {
        copy(saved.m_unlockedAnyCamps, Level::S().UnlockedAnyCamps);
        copy(saved.HasReceivedFreeTimeBoost, ZoChallengeLevelController::S().hasReceivedFreeTimeBoost);
        copy(saved.m_HighestLevelId, LevelDataManager::S().HighestLevelID);
        copy(saved.m_levelJustCompleted, Game::S().m_levelIDJustCompletedForFirstTime);
    });
    LoadScript::Read(LoadScriptID::Goals, &GoalManager::Init);
    LoadScript::Restore(LoadScriptID::Goals, &LevelGoals::ForgetAll);
    LoadScript::Read(LoadScriptID::Events, &EnterLevelItems::CheckEventLevelPanelBug);
    Console::AddValue("goals", DescribeGoals);
    // takehome OBJECT: adds it to the things that wait for the camp to open.
    Console::AddCommand("takehome", [](const std::vector<std::string>& words) {
        SaveLoad::AddPrefabToSavedBringHomeRewards(words.at(0));
    });
    RewardActions::S().GiveEventItems = [](List<RewardData> items, std::string eventId) {
        SaveLoad::AddItemRewardToEventLevel(items, eventId);
    };
}
