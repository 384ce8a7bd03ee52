#include "features/Register.h"

#include "features/PreregistrationGift.h"
#include "features/magicpool/MagicPoolMgr.h"
#include "features/orders/ServerOrderMgr.h"
#include "save/engine/SaveFileKind.h"
#include "save/records/FeatureRecords.h"

void RegisterFeatures() {
    SaveFileKind::Register<SaveData_EggStorage>("EggStorage");
    SaveFileKind::Register<SaveData_EggStorageData>("EggStorageData");
    SaveFileKind::Register<SaveData_OrbMachineData>("OrbMachineData");
    SaveFileKind::Register<SaveData_OrbMachineSettings>("OrbMachineSettings");
    MagicPoolMgr::Register();
    ServerOrderMgr::Register();
    PreregistrationGift::Register();
}
