#pragma once
#include "engine/core/Shared.h"
#include "level/GoalData.h"

class Component_FogArea;
struct SaveData_Goal;

/// One objective of a level: it counts towards its target and then tells whom it keeps waiting. So far only
/// fog areas wait for goals.
class Goal : public Object {
public:
    explicit Goal(GoalData data);

    const GoalData Data;
    int TimesToComplete = 1, TimesDoneSoFar = 0;
    bool EverViewed = false;
    bool PlusCompleted = false;                                  // its land was paid for
    int m_resourceCost = 0, m_scoreCost = 0, m_premiumCost = 0;  // of that land; they can fall

    GameActionTypeID GoalType() const { return Data.ObjectiveType; }
    bool Complete() const { return m_completed; }
    /// "2 / 5".
    std::string CountLabelText() const;
    std::string Text() const { return Translate(Data.KeyText); }
    std::string HelpText() const { return Translate(Data.KeyHelp); }
    /// None when the board has no such fog any more.
    Ref<Component_FogArea> FogArea() const;

    /// For objectives that can also be farther away again. A completed goal stays completed.
    void SetSatisfactionCount(int count);
    void ForceComplete() { m_completed = true; }

    SaveData_Goal GetSaveDataObject() const;
    void InitFromSaveData(const SaveData_Goal& record);

private:
    std::string Translate(const std::string& term) const;
    void TryComplete();

    bool m_completed = false;
};
