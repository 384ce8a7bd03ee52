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

/// A building site: dragons work on it until it becomes what was bought.
///
/// On farm land, where the template sets `IsBuilding` off, it keeps all dragons but one out of its area. The
/// land's `Component_VezWorkerBar` knows how long that one works.
class Component_Constructible : public Component, public ISavedPart {
public:
    void Init(Ptr<MatchObjectDefinition> target, float seconds, int speedUpCost);
    /// Called in each frame in which a dragon builds.
    void AddProgress(float seconds);
    void FinishBuilding();
    bool Builds(CategoryID category) const;
    void ResetTime() { m_timeLeft.Reset(); }  // as if nothing had been built yet
    void Event_SpeedUpClicked();
    void Event_SpeedUpConfirmed();

    // ---- On farm land ----
    void Init(Ptr<const WorkDefinition> work, int speedUpCost, bool isRealTime);
    /// Takes off seconds (1) or a share of the whole time; a film takes off another half of it. Returns
    /// seconds.
    int Event_SpeedUpWork(int kind, float amount, bool watchedFilm);
    /// From the next frame on, it can be worked on again, or is no longer a site.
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

/// For idle dragons that look for something to build.
struct Buildings {
    static bool BuildingAvailableForWork();
    /// Whether something of that category is being built, even if a dragon already works on it.
    static bool AnyBuilds(CategoryID category);
    /// Reserves a random site for which the dragon is strong enough.
    static bool TryReserveABuildTarget(Ref<Monster> dragon, AutonomyLevelID level);
};
