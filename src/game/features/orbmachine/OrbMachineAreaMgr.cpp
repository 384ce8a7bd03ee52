#include "features/orbmachine/OrbMachineAreaMgr.h"

#include "core/app/Utils.h"
#include "core/objects/Globals.h"

Vector3 OrbMachineAreaMgr::GetRandomPosition(MachineAreaType type) {
    const GlobalDefine& places = GlobalDefine::Get();
    switch (type) {
        case MachineAreaType::Pick: return GetRandomPosition(places.OrbMachineAreas);
        case MachineAreaType::Merge: return GetRandomPosition(places.OrbMachineAreas_Merge);
    }
    return {1, 1, 1};
}

Vector3 OrbMachineAreaMgr::GetRandomPosition(const OrbMachineMergeAreas& areas) {
    const auto& area = areas.Areas.at(size_t(Globals::RandomInt(0, int(areas.Areas.size()) - 1)));
    return GetRandomPosition(area.Center, area.Size, area.RotationAngle);
}

Vector3 OrbMachineAreaMgr::GetRandomPosition(Vector3 center, Vector2 size, float rotation) {
    float x = Globals::Random(-size.x / 2, size.x / 2);
    float y = Globals::Random(-size.y / 2, size.y / 2);
    return center + Utils::ApplyRotation2Vector({x, y, 0}, rotation);
}
