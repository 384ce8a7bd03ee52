#include "features/Register.h"

#include "engine/script/Console.h"
#include "features/PreregistrationGift.h"
#include "features/eggstorage/EggStorageMgr.h"
#include "features/harvest/ForbiddenHarvest.h"
#include "features/harvest/SuperAction.h"
#include "features/magicpool/Component_NGUI_MagicPool.h"
#include "features/magicpool/MagicPoolMgr.h"
#include "features/orbmachine/Component_LootDetailItem.h"
#include "features/orbmachine/Component_LootDetailModel.h"
#include "features/orbmachine/Component_OrbMachine.h"
#include "features/orbmachine/Component_OrbMachineShip.h"
#include "features/orbmachine/OrbMachineMgr.h"
#include "features/orders/ServerOrderMgr.h"
#include "features/steam/SteamGift.h"
#include "save/engine/SaveFileKind.h"
#include "save/records/FeatureRecords.h"
#include "ui/notices/Announcements.h"

namespace {
void RegisterOrbMachine() {
    RegisterComponent<Component_OrbMachine>();
    RegisterComponent<Component_NGUI_OrbMachineMergePanel>();
    RegisterComponent<Component_MakeOrbWithChain>();
    RegisterComponent<Component_NGUI_StopMakeOrbBtn>();
    RegisterComponent<Component_HUD_OrbMachineBtn>();
    RegisterComponent<Component_OrbMachineShip>();
    RegisterComponent<Component_UI_OrbMachineLabel>();
    RegisterComponent<Component_LootDetailItem>();
    RegisterComponent<Component_LootDetailModel>();
    Component_LootDetailModel::Register();
    Console::AddValue("bubbles",  // in the machine
                      [] { return std::to_string(OrbMachineMgr::GetInstance().MachineData.OrbsCnt); });
    OrbMachineMgr::Register();
}
}  // namespace

void RegisterFeatures() {
    AddWorkshopOptions();
    SaveFileKind::Register<SaveData_EggStorage>("EggStorage");
    SaveFileKind::Register<SaveData_EggStorageData>("EggStorageData");
    SaveFileKind::Register<SaveData_OrbMachineData>("OrbMachineData");
    SaveFileKind::Register<SaveData_OrbMachineSettings>("OrbMachineSettings");
    RegisterComponent<Component_NGUI_MagicPool>();
    RegisterComponent<Component_HUD_MagicPoolBtn>();
    Announcements::Add(AnnouncementID::MagicEnded, &Component_HUD_MagicPoolBtn::TellEnd);
    RegisterComponent<Component_MPActionCoolDown>();
    MagicPoolMgr::Register();
    SuperAction_Component::Register();
    ForbiddenHarvestMgr::Register();
    ServerOrderMgr::Register();
    RegisterOrbMachine();
    RegisterSteamGift();
    EggStorageMgr::Register();
    PreregistrationGift::Register();
}
