#include "core/app/GlobalDefine.h"

#include "data/RowReader.h"
#include "engine/core/Errors.h"
#include "engine/core/Static.h"
#include "engine/files/Resources.h"

namespace {
struct Loaded {
    Loaded() {
        auto found = Resources::LoadSettings<GlobalDefine>("GlobalDefine");
        if (!found) throw InvalidOperation("the build's GlobalDefine is missing");
        value = *found;
    }
    GlobalDefine value;
};
}  // namespace

const GlobalDefine& GlobalDefine::Get() {
    return Static<Loaded>().value;
}

void GlobalDefine::PremiumLand::Describe(Fields<PremiumLand>& fields) {
    fields.Add<&PremiumLand::number>().Add<&PremiumLand::discount>().Add<&PremiumLand::picture>();
}
void GlobalDefine::Describe(Fields<GlobalDefine>& fields) {
    using T = GlobalDefine;
    fields.Add<&T::hardVersionCode>().Add<&T::buildTime>().Add<&T::channelVersion>();
    fields.Add<&T::ZoziShipPosition>().Add<&T::OrbMachinePosition>().Add<&T::EggStoragePosition>();
    fields.Add<&T::OrbMachineAreas>().Add<&T::OrbMachineAreas_Merge>().Add<&T::LandInfo>();
    fields.Add<&T::AutoAddMapNumber>().Add<&T::DoubleTipsLevelName>().Add<&T::MatchObjectMaterial>();
    fields.Add<&T::EggBank>().Add<&T::enabled>().Add<&T::initalEventEnabeld>();
    fields.Add<&T::eventFileName>();
    fields.Add<&T::activityDev>().Add<&T::LoadLocalEvent>().Add<&T::insertAdsIndicator>();
    fields.Add<&T::gitCommitId>().Add<&T::icon>().Add<&T::initalEventDuration>();
    fields.Add<&T::validEventLevel>().Add<&T::firestoreInterval>();
}
