#include "devtools/RandomPointInRotatedRect.h"

#include "engine/core/Time.h"
#include "features/orbmachine/OrbMachineAreaMgr.h"
#include "loot/LootOrb.h"
#include "objects/merge/DrawnObject.h"

void RandomPointInRotatedRect::Describe(Fields<RandomPointInRotatedRect>& fields) {
    using T = RandomPointInRotatedRect;
    fields.Add<&T::size>().Add<&T::rotationAngle>().Add<&T::Execute>();
    fields.Add<&T::IntervalTime>().Add<&T::CreateOrbs>();
}

Vector3 RandomPointInRotatedRect::GetRandomPointInRotatedRect(Vector3 center, Vector2 size) const {
    return OrbMachineAreaMgr::GetRandomPosition(center, size, rotationAngle);
}

void RandomPointInRotatedRect::Update() {
    if (!Execute || (_timer -= Time::Delta()) > 0) return;
    _timer = IntervalTime;
    Vector3 point = GetRandomPointInRotatedRect(GetNode()->Position(), size);
    if (!CreateOrbs) return points.Add(point);
    Ref<DrawnObject> orb = LootOrb::Create("Flower_1", CreateReason::DebugTools);
    if (!orb) return;
    orb->SetRootPosition(point);
    orb->SetLabel("覆盖点");
}
