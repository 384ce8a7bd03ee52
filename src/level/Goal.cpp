#include "level/Goal.h"

#include <algorithm>

#include "board/fog/Component_FogArea.h"
#include "board/grid/Board.h"
#include "engine/text/Localization.h"
#include "save/records/LevelRecords.h"

Goal::Goal(GoalData data)
    : Data(std::move(data)),
      TimesToComplete(std::max(Data.Count, 1)),
      m_resourceCost(Data.ResourceCost),
      m_scoreCost(Data.ScoreCost),
      m_premiumCost(Data.PremiumCost) {}

std::string Goal::CountLabelText() const {
    return std::to_string(TimesDoneSoFar) + " / " + std::to_string(TimesToComplete);
}

std::string Goal::Translate(const std::string& term) const {
    std::string text = term.empty() ? "" : Localization::Get(term);
    size_t number = text.find("{#}");
    return number == text.npos ? text : text.replace(number, 3, std::to_string(TimesToComplete));
}

Ref<Component_FogArea> Goal::FogArea() const {
    if (Data.FogGroup == FogGroupID::NONE || !Board::Exists()) return nullptr;
    return Board::Instance()->m_fogMap.FogAreas[Data.FogGroup];
}

void Goal::SetSatisfactionCount(int count) {
    if (count == TimesDoneSoFar) return;
    bool isProgress = count > TimesDoneSoFar;
    TimesDoneSoFar = std::min(count, TimesToComplete);
    if (auto area = FogArea()) area->UpdateCountText();
    if (isProgress) TryComplete();
}

void Goal::TryComplete() {
    if (m_completed || TimesDoneSoFar < TimesToComplete) return;
    m_completed = true;
    if (auto area = FogArea()) area->GoalComplete();
}

SaveData_Goal Goal::GetSaveDataObject() const {
    SaveData_Goal record;
    record.m_localID = Data.GoalID;
    record.m_timesDoneSoFar = TimesDoneSoFar;
    record.m_completed = m_completed;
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
    EverViewed = record.m_everViewed;
    PlusCompleted = record.m_PlusCompleted;
    m_premiumCost = price(record.m_skipCost, Data.PremiumCost);
    m_resourceCost = price(record.m_Resource, Data.ResourceCost);
    m_scoreCost = price(record.m_Score, Data.ScoreCost);
}
