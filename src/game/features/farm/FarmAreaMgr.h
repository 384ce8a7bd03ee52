#pragma once
#include "engine/core/Static.h"
#include "features/farm/WorkDefinition.h"

class DrawnObject;
enum class FogGroupID : int;

/// How many dragons work in each area of the map's fog, and what is handed over to have them done sooner.
/// Only lands that share an area ask for it; the count begins anew with each scene.
class FarmAreaMgr {
public:
    static FarmAreaMgr& Instance() { return SceneStatic<FarmAreaMgr>(); }
    bool CanFarm(FogGroupID area) const { return FarmingArea.Get(area) <= 0; }
    void StartFarm(FogGroupID area) { ++FarmingArea.GetOrAdd(area); }
    void StopFarm(FogGroupID area);

    /// The goods go from the board to the land, and the work is done. False, with nothing taken, unless all
    /// of them are there.
    static bool SubmitOrder(Ref<DrawnObject> land, const OrderDefinition::Goods& goods);
    static bool IsAllThere(const OrderDefinition::Goods& goods);
    /// Those on the board that can be handed over.
    static List<Ref<DrawnObject>> GetCountOfRequestedItemAvailableInLevel(const std::string& name);

private:
    Map<FogGroupID, int> FarmingArea;
};
