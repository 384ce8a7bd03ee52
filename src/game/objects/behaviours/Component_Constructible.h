#pragma once
#include <string>

#include "engine/core/Component.h"
#include "engine/core/Event.h"
#include "engine/core/Ptr.h"
#include "engine/core/Task.h"
#include "foundation/Timer.h"
#include "objects/merge/CategoryID.h"
#include "objects/merge/ISavedPart.h"

class Component_ProgressMeter;
class DrawnObject;
class MatchObjectDefinition;
enum class AutonomyLevelID : int;
enum class FogGroupID : int;
struct WorkDefinition;
class Monster;

/// A building site: dragons add their time to it until it becomes what was bought.
///
/// On farm land, where the template sets `IsBuilding` off, it keeps all dragons but one out of its area. How
/// long that one works is known to the land's `Component_VezWorkerBar`.
class Component_Constructible : public Component, public ISavedPart {
public:
    void Init(Ptr<MatchObjectDefinition> target, float seconds, int speedUpCost);
    /// Called in each frame in which somebody builds.
    void AddProgress(float seconds);
    void FinishBuilding();
    bool Builds(CategoryID category) const;
    void ResetTime() { m_timeLeft.Reset(); }  // as if nobody had built yet
    void Event_SpeedUpClicked();
    void Event_SpeedUpConfirmed();

    // ---- On farm land ----
    void Init(Ptr<const WorkDefinition> work, int speedUpCost, bool isRealTime);
    /// Takes seconds off (1), or a share of the whole time; half of it more for a film. Answers the seconds.
    int Event_SpeedUpWork(int kind, float amount, bool watchedFilm);
    /// From the next frame on it can be worked on again, or is no site any more.
    Task<> ResetWorkDelay();
    Task<> DestroySelfDelay();
    bool CanFarm() const;
    void StartFarm() const;
    void StopFarm() const;
    /// The next work asks for something else.
    void OnOrderComplete() { RestOrderId(); }
    void RestOrderId() const;

    std::string VezID, QuestID;  // who works, for which order
    FogGroupID fogGroupID{};     // the area
    Ptr<const WorkDefinition> workDefinition;

    bool IsBuilding = true;
    bool Done = false;
    Event<> OnBuildingFinish;

    void Awake() override;
    void OnDestroy() override;
    void Update() override;
    void SavePart(SaveData_DrawnObject& record) const override;
    void LoadPart(const SaveData_DrawnObject& record) override;
    static void Describe(Fields<Component_Constructible>& fields);

private:
    void ShowMeter();
    void HideMeter();

    Ref<DrawnObject> m_foundation;
    Ptr<MatchObjectDefinition> m_targetDefinition;
    Timer m_timeLeft;
    Ref<Component_ProgressMeter> m_progressMeter;
    int m_updatesSinceLastProgress = 0;
    bool m_spedUp = false;
    int m_speedUpCost = 99;  // gems
};

/// What idle dragons ask when they look for something to build.
struct Buildings {
    static bool BuildingAvailableForWork();
    /// Whether something of that category is to come, also where a dragon is at work.
    static bool AnyBuilds(CategoryID category);
    /// Any of the sites for which it has the strength, by chance.
    static bool TryReserveABuildTarget(Ref<Monster> dragon, AutonomyLevelID level);
};
