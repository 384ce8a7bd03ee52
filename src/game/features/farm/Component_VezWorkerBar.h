#pragma once
#include <optional>
#include <string>

#include "engine/core/Component.h"
#include "engine/core/Enum.h"
#include "engine/core/Ptr.h"
#include "engine/core/Shared.h"
#include "engine/core/Task.h"
#include "features/farm/WorkDefinition.h"
#include "objects/merge/ISavedPart.h"

class Component_Constructible;
class DrawnObject;
class TimerData;
class UiLabel;
class UiProgressBar;
enum class EnumTimerStatus : int;
enum class FogGroupID : int;
struct MonsterInfo;

/// `Waiting` while the dragon is on its way, `Complete` while the land still has what it yields.
ENUM(WorkStatus, None, Working, Complete, Waiting)

/// The work on a land: which dragon does it, how long still, and what is asked for to end it sooner. The time
/// goes on while the game is closed, by the server's clock. The dragon is off the board until then.
class Component_VezWorkerBar : public Component, public ISavedPart {
public:
    static void Register();
    /// For objects whose kind names a work.
    static void AddTo(Ref<DrawnObject> land);
    /// For objects to which the level's map gives a work.
    static void AddTo(Ref<DrawnObject> land, Ptr<const WorkDefinition> work);
    /// The fog that lay over it.
    void SetArea(FogGroupID area);

    void Awake() override;
    void Start() override;
    void OnDestroy() override;
    void SavePart(SaveData_DrawnObject& record) const override;
    void LoadPart(const SaveData_DrawnObject& record) override;

    const WorkDefinition& Work() const { return *_workDefinition; }
    WorkStatus Status = WorkStatus::None;
    std::string QuestID;  // the order
    double timeRemaining = 0, timeDuration = 0;
    FogGroupID fogGroupID{};

    /// A dragon sets off, and comes or doesn't.
    void WaitMonster(uint64_t dragon);
    void GiveUpWaiting();
    void StartWork(uint64_t dragon, const std::string& kind);
    /// The dragon belongs here, and not on the board.
    bool HasWorker(uint64_t dragon) const;
    /// None while nobody works.
    std::optional<MonsterInfo> Worker() const;

    /// By seconds (1), by a share of the whole time (2), or down to ten seconds (3). Answers the seconds.
    int Event_SpeedUpWork(int kind, float value);
    bool CanSpeedUp() const;
    /// Gives what the work yields. What finds no room waits for the next try.
    void TryCompleteWork();
    void ResetOrderId();

    void Tapped();
    bool NeedNetwork() const;
    float PercentElapsed() const;  // the share that is left
    /// Of the time that is left once payments took theirs off.
    void OnProgressCallback(Ref<UiProgressBar> slider, Ref<UiLabel> label) const;

private:
    /// The dragon of that kind works from now on, or still.
    void ShowProgress(const std::string& kind);
    void Follow(Shared<TimerData> timer);
    Task<> AddTimer();
    Task<> FollowTimer();
    void OnTimerCallback(std::string id, double duration, double remaining, EnumTimerStatus status);
    void OnExpired();
    /// On lands of which only one in an area is worked on at a time.
    Ref<Component_Constructible> SharedPlace() const;
    void StartFarm() const;
    void StopFarm() const;
    void BringDragonBack();
    void ToggleBar();
    void OpenPanel();
    std::string GetTimerID() const;

    Ref<DrawnObject> m_drawnObject;
    Ptr<const WorkDefinition> _workDefinition;
    std::string iconName;  // of the dragon on the meter
    int64_t endTime = 0;   // in Unix seconds
    uint64_t monsterGuid = 0;
    Shared<TimerData> _timerData;
};
