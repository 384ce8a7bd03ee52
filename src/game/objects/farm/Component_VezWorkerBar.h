#pragma once
#include <optional>
#include <string>

#include "engine/core/Component.h"
#include "engine/core/Enum.h"
#include "engine/core/Ptr.h"
#include "engine/core/Shared.h"
#include "engine/core/Task.h"
#include "objects/farm/WorkDefinition.h"
#include "objects/merge/ISavedPart.h"

class Component_Constructible;
class DrawnObject;
class TimerData;
class UiLabel;
class UiProgressBar;
enum class EnumTimerStatus : int;
enum class FogGroupID : int;
struct MonsterInfo;

/// `Waiting`: the dragon is on its way. `Complete`: the land hasn't given all of its yield yet.
ENUM(WorkStatus, None, Working, Complete, Waiting)

/// The work on a land: which dragon does it, how much time is left, and what would end it sooner. It
/// continues while the game is closed, by the server's clock. Until it is done, the dragon is off the board.
class Component_VezWorkerBar : public Component, public ISavedPart {
public:
    static void Register();
    /// For objects whose kind has work.
    static void AddTo(Ref<DrawnObject> land);
    /// For objects that get their work from the level's map.
    static void AddTo(Ref<DrawnObject> land, Ptr<const WorkDefinition> work);
    /// The fog that used to cover it.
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

    /// A dragon is setting off, but may never arrive.
    void WaitMonster(uint64_t dragon);
    void GiveUpWaiting();
    void StartWork(uint64_t dragon, const std::string& kind);
    /// Whether the dragon belongs here rather than on the board.
    bool HasWorker(uint64_t dragon) const;
    /// None while no dragon works.
    std::optional<MonsterInfo> Worker() const;

    /// By seconds (1), by a share of the whole time (2), or down to ten seconds (3). Returns the seconds.
    int Event_SpeedUpWork(int kind, float value);
    bool CanSpeedUp() const;
    /// Gives the work's yield. Things without room wait for the next attempt.
    void TryCompleteWork();
    void ResetOrderId();

    void Tapped();
    bool NeedNetwork() const;
    float PercentElapsed() const;  // the share of time that is left
    /// Relative to the time after any paid reductions.
    void OnProgressCallback(Ref<UiProgressBar> slider, Ref<UiLabel> label) const;

private:
    /// A dragon of that kind starts working, or continues.
    void ShowProgress(const std::string& kind);
    void Follow(Shared<TimerData> timer);
    Task<> AddTimer();
    Task<> FollowTimer();
    void OnTimerCallback(std::string id, double duration, double remaining, EnumTimerStatus status);
    void OnExpired();
    /// For lands that share an area, in which only one is worked on at a time.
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
