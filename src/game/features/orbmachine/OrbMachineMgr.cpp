#include "features/orbmachine/OrbMachineMgr.h"

#include <algorithm>

#include "account/AuthMgr.h"
#include "core/app/GlobalDefine.h"
#include "core/events/GameEventMgr.h"
#include "core/events/GameEvents.h"
#include "core/game/Game.h"
#include "core/game/GameSettings.h"
#include "core/game/LoadScript.h"
#include "engine/core/Log.h"
#include "engine/core/Time.h"
#include "engine/core/Waits.h"
#include "engine/text/Localization.h"
#include "features/eggstorage/EggStorageMgr.h"
#include "features/magicpool/MagicPoolMgr.h"
#include "features/orbmachine/OrbMachineToBubbleMgr.h"
#include "features/steam/SteamGift.h"
#include "level/Level.h"
#include "level/LevelUtils.h"
#include "loot/BoardOrbs.h"
#include "loot/Currencies.h"
#include "objects/PrefabDB.h"
#include "objects/behaviours/CustomCalls.h"
#include "objects/infobar/InfoBarTool.h"
#include "objects/merge/DiscoveryChain.h"
#include "objects/merge/DrawnObject.h"
#include "objects/merge/MatchObjectDefinition.h"
#include "popups/ModalGenericDefinition.h"
#include "popups/PopupManager.h"
#include "popups/ToastMgr.h"
#include "save/engine/ZoSaveLoad.h"
#include "server/client/Fen_Server.h"
#include "server/client/UserInfo.h"
#include "text/ScriptLocalization.h"

namespace Texts = ScriptLocalization::Script;
using enum OrbMachineSettingsEnum;

namespace {
constexpr const char *k_data = "OrbMachineData", *k_settings = "OrbMachineSettings",
                     *k_ship = "OrbMachine_Ship";

OrbMachineMgr& Machine() {
    return OrbMachineMgr::GetInstance();
}
void TakeServerData() {
    if (const UserInfo* player = AuthMgr::Instance().GetGameAccount().GetUserInfo())
        Machine().MachineData.Unlocked = player->EggStorage.OrbMachineUnlock;
}
}  // namespace

// ---- Saving ----

/// Bubbles move between the machine and the board, so they are saved together.
struct OrbMachineDataLazySave : ILazySaveData {
    bool IsDirty() const override { return Machine().m_hasChanged; }
    SaveFiles::File GetSaveData() override {
        SaveData_OrbMachineData saved{.Shown = Machine().MachineData.HasShown};
        for (const Shared<LootBundle>& bundle : Machine().MachineData.BundlesInOrbMachine())
            saved.data.push_back(bundle->GetSaveDataObject());
        return records::Export(saved);
    }
};

void OrbMachineMgr::Init() {
    _mgrs = {&OrbMachineToBubbleMgr::Instance()};
    m_hasChanged = false;
    MachineData.ResetSetting();
    if (auto settings = ZoSaveLoad::LoadIfSound<SaveData_OrbMachineSettings>(k_settings))
        MachineData.SetSettingFlags(settings->m_makeSetting);
    GameSettings::S().OrbMachineSortOrbConfirm = Asks(SortOrb_Confirm);
    MachineData.Clear();
    MachineData.HasShown = false;
    ZoSaveLoad::Restore<SaveData_OrbMachineData>(
        k_data, +[](const std::optional<SaveData_OrbMachineData>& saved) {
            if (!saved) return;
            OrbMachineData& data = Machine().MachineData;
            for (const SaveData_LootBundle& bundle : saved->data)
                data.AddBundle2List(Make<LootBundle>(bundle));
            data.CheckOrder();
            data.HasShown = saved->Shown;
        });
}

void OrbMachineMgr::SaveSettings() {
    MachineData.SetSetting(SortOrb_Confirm, GameSettings::S().OrbMachineSortOrbConfirm);
    SaveData_OrbMachineSettings saved{.m_makeSetting = MachineData.SettingFlags(),
                                      .m_opened = MachineData.Unlocked};
    ZoSaveLoad::Save(saved, k_settings);
}

bool OrbMachineMgr::Sort() {
    if (!MachineData.Sort()) return false;
    m_hasChanged = true;
    return true;
}

// ---- In the camp ----

void OrbMachineMgr::FollowGame() {
    ZoSaveLoad::S()._lazySaveDatas.Set(k_data, &Static<OrbMachineDataLazySave>());
    TakeServerData();
    GameEventMgr::Instance().AddEventListener(EVENT_ID::LOGIN_STATUS_CHANGED, &TakeServerData);
    GameEventLevelEvent::Listen(+[](Ref<Level>, EnumLevelEvent event) {
        if (event == EnumLevelEvent::Exit)
            Machine().ExitHome();
        else if (Game::InHomeCampArea())
            Machine().EnterHome();
    });
}

void OrbMachineMgr::Register() {
    LoadScript::Read(LoadScriptID::LoadPlayerData, &FollowGame);
    LoadScript::Restore(LoadScriptID::LoadPlayerData, [] { Machine().Init(); });
    MagicAction::Checks().Set(
        "IsOrbMachineUnlocked",
        +[] { return Machine().MachineData.Unlocked && Machine().MachineData.HasShown; });
    SteamFeature::All().Set(
        SteamFeature::OrbMachine,
        {k_ship, [] { return Machine().MachineData.HasShown.Get(); }, [] { Machine().ShowOrbMachine(); }});
    CustomCalls::Register("CustomCall_OnTapOrbMachineShip", [](Ref<DrawnObject>, CallDetails) {
        if (Machine().MachineData.HasShown) Machine().OnTap();
        return true;
    });
    AddTools();
}

void OrbMachineMgr::EnterHome() {
    tempOrbCnt = 0;
    SpawnShip();
    auto& filters = Game::S().OnTapFilter;
    filters.Add({this, &OrbMachineMgr::CheckMakeBubble});
    filters.Add({this, &OrbMachineMgr::CheckMergeBubble});
    StartTick().Forget();
    for (Ptr<IOrbMachineMgr> part : _mgrs) part->OnEnterHome();
}
void OrbMachineMgr::SpawnShip() {
    if (!MatchObjectDefinition::Find(k_ship) || !PrefabDB::PrefabExists(k_ship))
        return LogInfo(std::string("没有物品[") + k_ship + "]配置表表或者预制体");
    _drawnShip = DrawnObject::Create(k_ship, CreateReason::OrbMachine);
    _drawnShip->SetRootPosition(Vector2(GlobalDefine::Get().OrbMachinePosition));
}
void OrbMachineMgr::ExitHome() {
    auto& filters = Game::S().OnTapFilter;
    filters.Remove({this, &OrbMachineMgr::CheckMakeBubble});
    filters.Remove({this, &OrbMachineMgr::CheckMergeBubble});
    for (Ptr<IOrbMachineMgr> part : _mgrs) part->OnExitHome();
}
Task<> OrbMachineMgr::StartTick() {
    CancelToken levelEnd = Game::S().CurrentLevel->GetLevelEndCancellationTokenSource();
    while (!co_await OrCancelled(Delay(1, levelEnd)))
        for (Ptr<IOrbMachineMgr> part : _mgrs) part->OnTick(Time::GameTime());
}

void OrbMachineMgr::OnTap() {
    PopupManager::Show("BubbleMachineDisplay");
}
void OrbMachineMgr::ShowOrbMachine(bool isShown) {
    m_hasChanged = true;
    MachineData.HasShown = isShown;
}

Task<> OrbMachineMgr::UnlockWithServer() {
    auto balances = co_await Fen_Server::GetInstance().UnlockOrbMachine();
    if (!balances) co_return;
    Currencies::SetCurrencyAmount(CurrencyID::Steam, balances->Steam);
    Currencies::SetCurrencyAmount(CurrencyID::Orbs, balances->Orbs);
    MachineData.Unlocked = true;
    MagicPoolMgr::Instance().UpdateOpened(DrawnObject::GetCampDragonPower(false));
}

Task<bool> OrbMachineMgr::Ask(std::string view, std::string body, std::string more, std::string object) {
    if (PopupManager::GetCurrentTransition()) PopupManager::GetCurrentDefinition()->TransientPersist = true;
    auto question = Make<ModalDialogDefinition_FocusObj>("", std::move(body), view);
    question->AdditionalLabel = std::move(more);
    question->ShowRaysForFocalObject = !object.empty();
    question->FocalObject = std::move(object);
    co_return co_await PopupManager::ShowAsync(question);
}

std::string OrbMachineMgr::BalanceText(CurrencyID currency) {
    return Localization::Get(Currencies::CurrencyName(currency)) + ": " +
           std::to_string(Currencies::GetCurrencyAmount(currency));
}

// ---- What fits ----

bool OrbMachineMgr::IsAddOrb2MachineMode() {
    return MagicPoolMgr::Instance().IsActive(MagicPoolMgr::k_orbMachine);
}
int OrbMachineMgr::GetOrbMachineSpace() const {
    return OrbMachineMax - MachineData.BundlesInOrbMachine().Count() - tempOrbCnt;
}
int OrbMachineMgr::GetMaxCountByTime() {
    constexpr int64_t k_seconds = 120;  // per bubble; the last one may take less
    if (!IsAddOrb2MachineMode()) return 0;
    int64_t left = std::max<int64_t>(MagicPoolMgr::Instance().GetActiveRemindTime(), 0);
    return int((left + k_seconds - 1) / k_seconds);
}

bool OrbMachineMgr::CanBeAdd2OrbMachine(const DrawnObject& object) {
    return !object.RequiresCellPlacement() && object.HasCustomLoot() && object.IsFree() &&
           object.m_customLootBundle->CanBeAdd2Machine();
}
bool OrbMachineMgr::CanBecomeOrb(DrawnObject& object) {
    return object.IsValidCategoryForMakeBubble() && object.CanQuickMakeBubble() && !object.InLockMode() &&
           !object.IsBusy();
}

List<Ref<DrawnObject>> OrbMachineMgr::QuerySameChainObjects(Ptr<MatchObjectDefinition> kind, bool onlySame) {
    List<Ptr<MatchObjectDefinition>> kinds;
    if (onlySame || !kind->ChainObj)
        kinds.Add(kind);
    else
        for (int i = 0; i < kind->ChainObj->ChainSize; ++i) kinds.Add(kind->ChainObj->Chain[size_t(i)]);
    List<Ref<DrawnObject>> found;
    for (const auto& member : kinds)
        if (const auto* objects = DrawnObject::Here().DrawnObjectLists.TryGetValue(member))
            for (int i = objects->Count() - 1; i >= 0; --i)
                if (Ref<DrawnObject> object = (*objects)[i]; object && CanBecomeOrb(*object))
                    found.Add(object);
    return found;
}

List<Ref<DrawnObject>> OrbMachineMgr::QuerySameOrbs(Ptr<MatchObjectDefinition> kind, bool onlySame) {
    List<Ref<DrawnObject>> found;
    for (const Ref<DrawnObject>& orb : BoardOrbs::GetAllOrbs()) {
        if (!CanBeAdd2OrbMachine(*orb) || orb->IsBusy()) continue;
        auto content = MatchObjectDefinition::Find(orb->m_customLootBundle->GetPrefabNameAtIndex(0));
        bool isFamily = content && !onlySame && content->HasChain &&
                        std::string(content->m_locKey_Chain) == std::string(kind->m_locKey_Chain);
        if (content == kind || isFamily) found.Add(orb);
    }
    return found;
}

// ---- Taps ----

namespace {
/// Says that things go into bubbles, and bubbles into the machine. `isFull`: this one is too full for it.
void ShowOrbNotWork(bool isFull) {
    PopupManager::Show(Make<ModalGeneric1ButtonDefinition>(
        Localization::Get("Dialogs/Settings_OpenTipsButton"),
        Localization::Get(isFull ? "Misc/Orbs_OnlySingle" : "Misc/Orbs_IsBubble"),
        "ModalDialogBubbleClickTips"));
}
}  // namespace

bool OrbMachineMgr::CheckMakeBubble(Ref<DrawnObject> object, TapBehaviorInput) {
    if (!OrbMachineToBubbleMgr::Instance().InBubbleMode) return false;
    bool goesToStorage = object->HasCategory(CategoryID::Eggs) && EggStorageMgr::GetInstance().ContinuesEnter;
    if (goesToStorage) return false;
    if (BoardOrbs::IsOrb(object)) {
        if (IsAddOrb2MachineMode()) return false;
        ShowOrbNotWork(false);
        return true;
    }
    if (!object->IsValidCategoryForMakeBubble()) {
        ToastMgr::Toast(Texts::BM_NotMakeOrbObjTips());
        return true;
    }
    if (object->InLockMode()) {
        ToastMgr::Toast(Texts::CannotLock1());
        return true;
    }
    if (!object->CanQuickMakeBubble()) return false;
    if (object->IsBusy()) {
        DrawnObject::ShowBusy();
        return false;
    }
    ToBubbleAction(object).Forget();
    return true;
}

bool OrbMachineMgr::CheckMergeBubble(Ref<DrawnObject> object, TapBehaviorInput) {
    if (!IsAddOrb2MachineMode() || !BoardOrbs::IsOrb(object)) return false;
    if (!CanBeAdd2OrbMachine(*object))
        ShowOrbNotWork(true);
    else
        Add(object, Asks(AddOrb_ModeOne));
    return true;
}
void OrbMachineMgr::OnLongTouch(Ref<DrawnObject> orb) {
    if (IsAddOrb2MachineMode() && CanBeAdd2OrbMachine(*orb)) Add(orb, !Asks(AddOrb_ModeOne));
}
void OrbMachineMgr::Add(Ref<DrawnObject> orb, bool onlyOne) {
    (onlyOne ? StartAddOrb2Machine(orb) : ShowAddMachinePanel(orb)).Forget();
}

void OrbMachineMgr::AddTools() {
    static constexpr auto canAdd = [](DrawnObject& object, bool tapTakesOne) {
        return Game::InHomeCampArea() && IsAddOrb2MachineMode() && CanBeAdd2OrbMachine(object) &&
               Machine().Asks(AddOrb_ModeOne) == tapTakesOne;
    };
    InfoBarTool::Add({"ToBubble",
                      [](DrawnObject& object) {
                          return Game::InHomeCampArea() && OrbMachineToBubbleMgr::Instance().InBubbleMode &&
                                 object.IsValidCategoryForMakeBubble() && object.CanQuickMakeBubble();
                      },
                      [](const Ref<DrawnObject>& object) { Machine().StartMakeOrbChain(object).Forget(); }});
    static constexpr auto add = [](const Ref<DrawnObject>& orb) { Machine().OnLongTouch(orb); };
    InfoBarTool::Add({"Add2Machine", [](DrawnObject& object) { return canAdd(object, true); }, add});
    InfoBarTool::Add({"Add2MachineGroup", [](DrawnObject& object) { return canAdd(object, false); }, add});
}
