#include "features/Register.h"

#include "features/PreregistrationGift.h"
#include "features/eggstorage/EggStorageMgr.h"
#include "features/harvest/ForbiddenHarvest.h"
#include "features/harvest/SuperAction.h"
#include "features/magicpool/Component_NGUI_MagicPool.h"
#include "features/magicpool/MagicPoolMgr.h"
#include "features/orders/ServerOrderMgr.h"
#include "features/steam/SteamGift.h"
#include "save/engine/SaveFileKind.h"
#include "save/records/FeatureRecords.h"

void RegisterFeatures() {
    SaveFileKind::Register<SaveData_EggStorage>("EggStorage");
    SaveFileKind::Register<SaveData_EggStorageData>("EggStorageData");
    SaveFileKind::Register<SaveData_OrbMachineData>("OrbMachineData");
    SaveFileKind::Register<SaveData_OrbMachineSettings>("OrbMachineSettings");
    RegisterComponent<Component_NGUI_MagicPool>();
    RegisterComponent<Component_HUD_MagicPoolBtn>();
    MagicPoolMgr::Register();
    SuperAction_Component::Register();
    ForbiddenHarvestMgr::Register();
    ServerOrderMgr::Register();
    RegisterSteamGift();
    EggStorageMgr::Register();
    PreregistrationGift::Register();
}
