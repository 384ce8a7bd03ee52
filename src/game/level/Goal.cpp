#include "level/Goal.h"
#include "level/AlarmClocks.h"

#include <algorithm>

#include "assets/TemplateNames.h"
#include "board/fog/Component_FogArea.h"
#include "board/grid/Board.h"
#include "core/game/Game.h"
#include "core/services/ZoServices.h"
#include "engine/core/Log.h"
#include "engine/core/Text.h"
#include "engine/text/Localization.h"
#include "engine/text/Numbers.h"
#include "foundation/logging/LoggerManager.h"
#include "level/GameActionHandler.h"
#include "level/GoalManager.h"
#include "level/Level.h"
#include "level/LevelGoals.h"
#include "loot/EggNestChestMap.h"
#include "loot/LootAdsDefinition.h"
#include "objects/merge/DiscoveryChain.h"
#include "objects/merge/DrawnObject.h"
#include "objects/merge/MatchObjectDefinition.h"
#include "reports/ZoAnalyticsHelper.h"
#include "save/records/LevelRecords.h"
#include "services/GameStatsService.h"
#include "sound/AudioManager.h"
#include "ui/InLevel_UIEventHandler.h"

Goal::Goal(GoalData data)
    : Data(std::move(data)),
      TimesToComplete(std::max(Data.Count, 1)),
      m_resourceCost(Data.ResourceCost),
      m_scoreCost(Data.ScoreCost),
      m_premiumCost(Data.PremiumCost) {}

bool Goal::IsFogGoal() const {
    return Data.FogGroup != FogGroupID::NONE;
}
Ref<Component_FogArea> Goal::FogArea() const {
    if (!IsFogGoal() || !OwnLevel() || !Board::Exists()) return nullptr;
    return Board::Instance()->m_fogMap.FogAreas[Data.FogGroup];
}

/// Only while it is played; elsewhere nothing happens to a goal that would need it.
const LevelData* Goal::OwnLevel() const {
    const Shared<Level>& level = Game::S().CurrentLevel;
    return level && level->Data.LevelID == Data.LevelID ? &level->Data : nullptr;
}

int Goal::UIIndex() const {
    const LevelData* level = OwnLevel();
    return level ? level->Goals().ActiveStarGoals.FindIndex(
                       [this](const Shared<Goal>& goal) { return goal.Get() == this; })
                 : -1;
}

std::string Goal::Picture() const {
    if (HasIcon()) return Data.IconPrefab;
    switch (Data.ObjectiveType) {
        case GameActionTypeID::Match5Plus:
        case GameActionTypeID::Match5Groups: return "Goal_OfFives";
        case GameActionTypeID::MatchCombo: return "Goal_OfCombos";
        case GameActionTypeID::HealDeadLandWithMatch: return "Goal_OnDeadLand";
        case GameActionTypeID::Score: return "Goal_OfPoints";
        default: return "Goal_OfAnything";
    }
}

// ---- Texts ----

std::string Goal::CountLabelText() const {
    return std::to_string(std::min(TimesDoneSoFar, TimesToComplete)) + " / " +
           std::to_string(TimesToComplete);
}

std::string Goal::Translate(const std::string& term) const {
    if (term.empty()) return {};
    std::string text = Localization::Get(term);
    auto find = [](const std::string& name) {
        return name.empty() ? nullptr : MatchObjectDefinition::Find(name);
    };
    Ptr<MatchObjectDefinition> target = find(Data.ObjectTargetPrefabName);
    if (Ptr<MatchObjectDefinition> shown = target ? target : find(Data.IconPrefab)) {
        if (!Data.ObjectTargetPrefabName.empty()) text = Replaced(text, "{NAME}", shown->Name());
        if (text.find("{PLURAL}") != text.npos) {
            std::string plural = shown->NamePlural();
            if (plural.empty())
                LogError("[" + Data.LevelID + ":" + Data.GoalID + "]" + text + " - " + shown->Name() +
                         " 找不到复数形式");
            text = Replaced(text, "{PLURAL}", plural);
        }
    }
    if (target) {
        if (text.find("{BEFORE}") != text.npos)
            if (auto before = DiscoveryChain::GetChainSiblingAtIndex(target, target->ChainPosition - 1))
                text = Replaced(text, "{BEFORE}", before->NamePlural());
        std::string level = target->HasVisibleLevel() ? std::to_string(target->VisibleLevel) : "?";
        text = Replaced(text, "{Lvl}",
                        Replaced(Localization::Get("Script/ObjectLevelLabel_WithNumber"), "{0}", level));
    }
    text = Replaced(text, "{#}", std::to_string(TimesToComplete));
    return Replaced(text, "{DNW}", Localization::Get("Script/Goal_DoesNotWork"));
}

// ---- Progress ----

void Goal::CountChanged() {
    if (const LevelData* level = OwnLevel(); level && level->IsEventLevel())
        LoggerManager::Logger().Debug("更新任务进度:" + EnumText(Data.ObjectiveType) + "-[" + Data.GoalID +
                                          "]: [" + CountLabelText() + "]",
                                      LoggerManager::NetWorkGoalID);
    if (auto area = FogArea()) area->UpdateCountText();
}

void Goal::SatisfyOnce() {
    if (++TimesDoneSoFar <= TimesToComplete) CountChanged();
    TryComplete();
}

void Goal::SetSatisfactionCount(int count) {
    if (count == TimesDoneSoFar) return;
    bool isProgress = count > TimesDoneSoFar;
    if (!isProgress && m_wasReached && UIIndex() >= 0) return;
    m_wasReached = false;
    TimesDoneSoFar = std::min(count, TimesToComplete);
    CountChanged();
    if (isProgress) TryComplete();
}

void Goal::TryCheckComplete() {
    if (TimesDoneSoFar >= TimesToComplete) TryComplete();
}

void Goal::TryComplete() {
    if (m_completed) return;
    bool isStar = !IsFogGoal() && !AutoComplete();
    if (isStar && !GoalManager::VerifyGoalIndex(UIIndex())) return;  // it isn't its turn yet
    if (TimesDoneSoFar < TimesToComplete) {
        bool isHeard = isStar && Data.ObjectiveType != GameActionTypeID::Score;  // points change all the time
        if (isHeard) InLevel_UIEventHandler::GoalProgressedButNotComplete(this);
        return;
    }
    m_completed = true;
    if (IsFogGoal()) {
        if (auto area = FogArea()) area->GoalComplete();
        return;
    }
    if (isStar)
        CompleteInUI(1.5f);
    else
        DropReward();
    CountStars();
    if (Game::InAnEventArea()) ZoAnalyticsHelper::SendEventQuestEvent(Data.GoalID);
}

void Goal::CompleteInUI(float delay) {
    if (!GoalManager::VerifyGoalIndex(UIIndex())) return;
    m_isRewardDue = true;
    InLevel_UIEventHandler::CompleteGoal(this, delay);
}

void Goal::CountStars() const {
    ZoAlarmClockManager::OnStarCountUpdated();
    if (Game::InAHomeArea() && ZoServices::IsReady())
        ZoServices::GetGameStatsService().Update(
            "hometotalstar", Game::S().CurrentLevel->Data.Goals().GoalsCompleteInAllChains());
}

void Goal::Skip() {
    TimesDoneSoFar = TimesToComplete;
    m_completed = true;
    CountChanged();
    CompleteInUI(0);
    CountStars();
}

void Goal::Reset() {
    m_completed = EverViewed = m_isRewardDue = m_wasReached = false;
    TimesDoneSoFar = 0;
    CountChanged();
}

// ---- Reward ----

std::string Goal::GetNormalRewardPrefab() const {
    int star = Data.OverrideStarIndex - 1;
    if (star >= 0 && star < int(std::size(TemplateNames::kPrefabNames_FallenStars)))
        return TemplateNames::kPrefabNames_FallenStars[star];
    const LevelData* level = OwnLevel();
    return level ? level->GoalRewardPrefabName : "";
}

void Goal::DropReward() {
    auto drop = [](const std::string& prefabName, CreateReason reason) {
        Ref<DrawnObject> object =
            DrawnObject::CreateInFreeCell(prefabName, {.particlesPrefab = "ParticleRoot_EarthImpact",
                                                       .shakeCameraVerticalImpact = true,
                                                       .reason = reason});
        if (object) AudioManager::PlayAt("SFX_StarImpact", object->GetNode());
        return bool(object);
    };
    auto isNormalStar = [](const std::string& prefabName) {
        Ptr<MatchObjectDefinition> kind =
            prefabName.empty() ? nullptr : MatchObjectDefinition::Find(prefabName);
        return kind && kind->HasCategory(CategoryID::NormalFallenStars);
    };
    const LevelData* level = OwnLevel();
    std::string reward = GetNormalRewardPrefab();
    // A purple star replaces a normal one, but is added to any other reward.
    bool isPurple = level && isNormalStar(level->GoalRewardPrefabName) &&
                    PurpleStarManager::CanCreatePurpleStar() && drop("Purple_Star_1", CreateReason::Default);
    if (!reward.empty() && !(isPurple && isNormalStar(reward))) drop(reward, CreateReason::FromGoal);
    m_isRewardDue = false;
}

void Goal::TryDropDueReward() {
    if (m_isRewardDue) DropReward();
}

// ---- Prices ----

namespace {
/// The factor for a reduced price, as drawn by the loot group.
float DrawFactor(const std::string& lootGroup, const char* price) {
    constexpr float k_usual = 0.95f;
    Ptr<LootAdsDefinition> group = LootAdsDefinition::Find(lootGroup);
    LootAdsDefinition::Drawn drawn = group ? group->Prob() : std::nullopt;
    if (!drawn)
        LogError(std::string("no reduction was drawn for the price in ") + price + "; the usual one is used");
    if (!drawn || drawn->IsEmpty()) return k_usual;
    return 1 - TryParse<float>((*drawn->begin()).key).value_or(1 - k_usual);
}
int Reduced(int price, int floor, int step, float factor) {
    return price > floor ? ToInt(factor * float(price)) : std::max(price - step, 0);
}
}  // namespace

void Goal::ReduceCost() {
    float score = DrawFactor(Data.ScoreLoot, "points"),
          resource = DrawFactor(Data.ResourceLoot, "a resource"),
          premium = DrawFactor(Data.PremiumLoot, "gems");
    m_resourceCost = Reduced(m_resourceCost, Data.ResourceFloor, Data.ResourceMin, resource);
    m_scoreCost = Reduced(m_scoreCost, Data.ScoreFloor, Data.ScoreMin, score);
    m_premiumCost = Reduced(m_premiumCost, Data.PremiumFloor, Data.PremiumMin, premium);
}

// ---- Saving ----

SaveData_Goal Goal::GetSaveDataObject() const {
    SaveData_Goal record;
    record.m_localID = Data.GoalID;
    record.m_timesDoneSoFar = TimesDoneSoFar;
    // A reward that isn't on the board yet would be lost, so the goal must be reached again. In a won level
    // only the star still counts.
    const Shared<Level>& level = Game::S().CurrentLevel;
    record.m_completed = m_completed && (!m_isRewardDue || (level && level->LevelComplete));
    record.m_everViewed = EverViewed;
    record.m_PlusCompleted = PlusCompleted;
    record.m_skipCost = m_premiumCost;
    record.m_Resource = m_resourceCost;
    record.m_Score = m_scoreCost;
    return record;
}

void Goal::InitFromSaveData(const SaveData_Goal& record) {
    auto price = [](int saved, int ofTable) { return saved < 0 ? ofTable : saved; };
    TimesDoneSoFar = record.m_timesDoneSoFar;
    m_completed = record.m_completed;
    m_isRewardDue = false;
    m_wasReached = !m_completed && TimesDoneSoFar >= TimesToComplete;
    EverViewed = record.m_everViewed;
    PlusCompleted = record.m_PlusCompleted;
    m_premiumCost = price(record.m_skipCost, Data.PremiumCost);
    m_resourceCost = price(record.m_Resource, Data.ResourceCost);
    m_scoreCost = price(record.m_Score, Data.ScoreCost);
    if (Data.ObjectiveType == GameActionTypeID::DragonPowerPlus) TryCheckComplete();
}
