#pragma once
#include "engine/core/Static.h"
#include "objects/farm/WorkDefinition.h"

class DrawnObject;
enum class FogGroupID : int;

/// How many dragons work in each area of the map's fog, and the goods that end their work sooner. The count
/// restarts with each scene.
class FarmAreaMgr {
public:
    static FarmAreaMgr& Instance() { return SceneStatic<FarmAreaMgr>(); }
    bool CanFarm(FogGroupID area) const { return FarmingArea.Get(area) <= 0; }
    void StartFarm(FogGroupID area) { ++FarmingArea.GetOrAdd(area); }
    void StopFarm(FogGroupID area);

    /// Moves the goods from the board to the land, and ends the work. False, with nothing
    /// taken, if any are missing.
    static bool SubmitOrder(Ref<DrawnObject> land, const OrderDefinition::Goods& goods);
    static bool IsAllThere(const OrderDefinition::Goods& goods);
    /// The ones on the board that can be handed over.
    static List<Ref<DrawnObject>> GetCountOfRequestedItemAvailableInLevel(const std::string& name);

private:
    Map<FogGroupID, int> FarmingArea;
};
