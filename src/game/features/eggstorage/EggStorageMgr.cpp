#include "features/eggstorage/EggStorageMgr.h"

#include <algorithm>
#include <map>
#include <msgpack.hpp>

#include "account/AuthMgr.h"
#include "account/GameAccount.h"
#include "ads/ReRir.h"
#include "assets/TemplateNames.h"
#include "board/camera/CameraManager.h"
#include "board/grid/Board.h"
#include "core/app/Faults.h"
#include "core/app/GlobalDefine.h"
#include "core/events/GameEvents.h"
#include "core/game/Game.h"
#include "core/game/LoadScript.h"
#include "core/game/TableValues.h"
#include "core/objects/Globals.h"
#include "data/RowReader.h"
#include "engine/core/JsonCodec.h"
#include "engine/core/Waits.h"
#include "engine/script/Console.h"
#include "engine/text/Codecs.h"
#include "engine/text/Format.h"
#include "engine/text/Localization.h"
#include "engine/text/Numbers.h"
#include "features/eggstorage/Component_EggStorageShip.h"
#include "features/eggstorage/Component_NGUI_EggStorage.h"
#include "features/eggstorage/EggStorageDialogs.h"
#include "features/magicpool/MagicPoolMgr.h"
#include "features/orders/ServerOrderMgr.h"
#include "features/steam/SteamGift.h"
#include "level/Level.h"
#include "level/LevelUtils.h"
#include "loot/Currencies.h"
#include "loot/ModalConfirmPurchaseDefinition.h"
#include "objects/behaviours/CustomCalls.h"
#include "objects/infobar/InfoBarTool.h"
#include "objects/merge/BusyObjects.h"
#include "objects/merge/DrawnObject.h"
#include "objects/merge/MatchObjectDefinition.h"
#include "popups/ModalGenericDefinition.h"
#include "popups/PopupManager.h"
#include "popups/ToastMgr.h"
#include "rewards/InTime.h"
#include "save/engine/ZoSaveLoad.h"
#include "server/client/Fen_Server.h"
#include "services/AnalyticsTypes.h"
#include "text/ScriptLocalization.h"
#include "worldmap/DragonBreedLoader.h"

namespace Texts = ScriptLocalization::Script;

namespace {
constexpr const char *k_dataFile = "EggStorageData", *k_settingFile = "EggStorage";
constexpr const char* k_title = "Dialogs/Settings_OpenTipsButton";

/// None if nobody is signed in.
EggStorageDTO* KnownToServer() {
    return AuthMgr::Instance().GetGameAccount().GetEggStorage();
}

template <class T>
std::string Pack(const T& value) {
    msgpack::sbuffer bytes;
    msgpack::pack(bytes, value);
    return ToBase64({bytes.data(), bytes.size()});
}
template <class T>
T Unpack(const std::string& text) {
    auto bytes = FromBase64(text);
    if (!bytes) throw FormatError("the saved egg storage is damaged");
    return msgpack::unpack(bytes->data(), bytes->size())->as<T>();
}

EggStorageData::Names ReadNames(const SaveData_EggStorageData& saved) {
    EggStorageData::Names names;
    if (saved.m_storageData.empty()) return names;
    if (saved.m_pack) {
        for (const auto& [cell, name] : Unpack<std::map<int, std::string>>(saved.m_storageData))
            names.Set(cell, name);
        return names;
    }
    auto texts = FromJsonText<Map<std::string, std::string>>(saved.m_storageData);
    if (!texts) throw FormatError("the saved egg storage is damaged");
    for (const auto& [cell, name] : *texts) names.Set(Parse<int>(cell), name);
    return names;
}
}  // namespace

// ---- Its save ----

struct EggStorageDataLazySave : ILazySaveData {
    bool IsDirty() const override { return EggStorageMgr::GetInstance().StorageData._isDirty; }
    SaveFiles::File GetSaveData() override {
        return records::Export(EggStorageMgr::GetInstance().GetSaveData());
    }
};

int EggStorageSetting::Settings() const {
    using E = EggStorageSettingEnum;
    return (MergeInBook ? int(E::MergeInbox) : 0) | (ExitConfirm ? int(E::ExitConfirm) : 0) |
           (LocateConfirm ? int(E::LocateConfirm) : 0);
}
void EggStorageSetting::SetSettings(int bits) {
    using E = EggStorageSettingEnum;
    MergeInBook = (bits & int(E::MergeInbox)) != 0;
    ExitConfirm = (bits & int(E::ExitConfirm)) != 0;
    LocateConfirm = (bits & int(E::LocateConfirm)) != 0;
}

void EggStorageMgr::Init(const SaveData_EggStorageData& data, const SaveData_EggStorage& setting) {
    EggStorageData::Names eggs = ReadNames(data);
    auto opened = data.m_clientData.empty() ? EggStorageData::GetDefaultClientData()
                                            : Unpack<std::vector<int>>(data.m_clientData);
    const EggStorageDTO* known = KnownToServer();
    EggStorageDTO server =
        known ? *known : EggStorageDTO{.Unlock = setting.m_opend, .Size = setting.TotalSize};
    StorageData.Init(eggs, server.Size, std::move(opened));
    _additionalEggs = std::move(eggs);
    StorageData.IsUnlocked = server.Unlock;
    StorageData.HasShown = data.m_hasShown;
    eggStorageSetting.SetSettings(setting.m_settings);
    lastScrollViewY = setting.m_positionY;
}

SaveData_EggStorageData EggStorageMgr::GetSaveData() const {
    std::map<int, std::string> names;
    for (const auto& [cell, name] : StorageData.GetAllEggs()) names[cell] = name;
    // Eggs that wait for the camp have no cell, and must not take another egg's.
    int next = EggStorageData::MaxSize();
    for (const auto& egg : _additionalEggs) names[next++] = egg.value;
    return {.m_storageData = Pack(names),
            .m_pack = true,
            .m_clientData = Pack(StorageData.GetClientData()),
            .m_hasShown = StorageData.HasShown};
}

void EggStorageMgr::SaveSetting() const {
    ZoSaveLoad::Save(SaveData_EggStorage{.m_opend = StorageData.IsUnlocked,
                                         .m_settings = eggStorageSetting.Settings(),
                                         .m_positionY = lastScrollViewY,
                                         .TotalSize = StorageData.TotalSize,
                                         .LockedCnt = StorageData.LockedSize(),
                                         .m_hasShown = StorageData.HasShown},
                     k_settingFile);
}

// ---- In the camp ----

void EggStorageMgr::EnterHome() {
    Vector2 place(GlobalDefine::Get().EggStoragePosition);
    StorageData._tempIndex = 0;
    _drawnShip = DrawnObject::Create(k_ship, CreateReason::EggStorage);
    if (_drawnShip) _drawnShip->SetRootPosition(place);
    if (_additionalEggs.IsEmpty()) return;
    List<std::string> names;
    for (const auto& egg : _additionalEggs) names.Add(egg.value);
    Ref<DrawnObject> orb = Level::CreateLootOrb(names, CreateReason::EggStorageOverflow);
    if (!orb) return;
    orb->SetRootPosition(place + Vector2(3, 0));
    _additionalEggs.Clear();
    StorageData._isDirty = true;
}

void EggStorageMgr::ShowEggStorage(bool isShown) {
    StorageData.HasShown = isShown;
    StorageData._isDirty = true;
}
void EggStorageMgr::OnTap() {
    auto screen = ModalDialogDefinition::Create("EggStorage");
    screen->TransientPersist = true;
    PopupManager::Show(screen);
}

// ---- In ----

int EggStorageMgr::EnterEgg(Ptr<MatchObjectDefinition> egg) {
    int index = StorageData.AddEgg(egg);
    if (index < 0)
        ToastMgr::Toast(Texts::EggStorageNoMoreCell());
    else
        GameEvent_EnterEggStorage::Fire(index, egg);
    return index;
}

bool EggStorageMgr::CheckHasEnoughSpace(int count) const {
    bool hasSpace = StorageData.HasEnoughSpace(count);
    if (!hasSpace) ToastMgr::Toast(Texts::EggStorageNoMoreCell());
    return hasSpace;
}

namespace {
/// Excludes those already on their way, which are paid for.
List<Ref<DrawnObject>> StorableObjects() {
    List<Ref<DrawnObject>> storable;
    if (const auto* all = DrawnObject::Here().CategoryObjects.TryGetValue(CategoryID::Storable))
        for (const Ref<DrawnObject>& object : *all)
            if (object && object->CanBeAddToEggStorage() && !object->IsBusy()) storable.Add(object);
    return storable;
}
}  // namespace
int EggStorageMgr::GetEggsCountOnGround() {
    return StorableObjects().Count();
}

bool EggStorageMgr::QuickEnterDrawnObject(Ref<DrawnObject> object) {
    if (!object->HasCategory(CategoryID::Storable)) return false;
    if (object->InLockMode()) {
        ToastMgr::Toast(Texts::CannotLock1());
        return false;
    }
    if (!object->CanBeAddToEggStorage() || Game::S().IsChangingScenes || !CheckHasEnoughSpace(1))
        return false;
    object->Deselect();  // which may start its merge
    // If it can't leave the board now, it would exist twice.
    if (!object->CanBeAddToEggStorage() || EnterEgg(object->Definition) < 0) return false;
    constexpr float k_flight = 0.3f;  // seconds
    if (_drawnShip)
        Globals::Convert2IconFly2Target(object, _drawnShip, k_flight, true);
    else
        object->TrySetToSetToDying(DeathReasonID::ToStorage, true);
    return true;
}

int EggStorageMgr::QuickEnterEgg(int count) {
    int stored = 0;
    for (const Ref<DrawnObject>& object : StorableObjects())
        if (stored < count && object && QuickEnterDrawnObject(object)) ++stored;
    return stored;
}

// ---- In, by magic ----

QuickEggOrder EggStorageMgr::CreateOrders(int eggs) {
    return ServerOrderMgr::Create(QuickEggOrder::k_quickEgg, "eggs", eggs,
                                  std::atoi(MagicPoolMgr::k_quickEgg));
}

Task<EggStorageMgr::Purchase> EggStorageMgr::BuyQuickEgg(QuickEggOrder order) {
    if (!co_await ServerOrderMgr::Open(order)) co_return Purchase::Refused;
    auto answer = co_await InTime(Fen_Server::GetInstance().BuyQuickEgg(order));
    if (!answer) co_return Purchase::Unknown;
    if (MagicPoolMgr::CheckMPResult(*answer)) {
        if (answer->Result) MagicPoolMgr::Instance().SetMagicAction(*answer->Result);
        co_return Purchase::Done;
    }
    // For any other error, the server may have taken the time.
    co_return answer->ErrorCode.starts_with('M') ? Purchase::Refused : Purchase::Unknown;
}

// Orders that stay open are settled later, which refunds their time.

Task<> EggStorageMgr::QuickEnterDrawnObjectWithServer(Ref<DrawnObject> object) {
    if (object->InLockMode()) co_return ToastMgr::Toast(Texts::CannotLock1());
    if (!CheckHasEnoughSpace(1)) co_return;
    if (object->IsBusy()) co_return DrawnObject::ShowBusy();
    CancelToken levelEnd = DrawnObject::CurrentLevel()->GetLevelEndCancellationTokenSource();
    QuickEggOrder order = CreateOrders(1);
    BusyObjects busy({object});
    ++StorageData._tempIndex;
    Purchase outcome = co_await BuyQuickEgg(order);
    if (outcome == Purchase::Refused) ServerOrderMgr::Drop(order.OrderId);
    if (levelEnd.IsCancelled()) co_return;  // leaving the camp has freed all cells
    --StorageData._tempIndex;
    busy.Release();
    bool isFree = object && !object->IsBusy();
    if (outcome != Purchase::Done || !isFree || !QuickEnterDrawnObject(object)) co_return;
    ServerOrderMgr::Settle(order.OrderId);
    if (!MagicPoolMgr::Instance().IsMagicEnabled()) DrawnObject::CurrentLevel()->ForceAutoSave();
}

Task<> EggStorageMgr::QuickEnterEggWithServer(int count) {
    const List<Ref<DrawnObject>> eggs = StorableObjects();
    count = std::min(count, eggs.Count());  // some may have merged while the player was asked
    if (count < 1) co_return;
    CancelToken levelEnd = DrawnObject::CurrentLevel()->GetLevelEndCancellationTokenSource();
    QuickEggOrder order = CreateOrders(count);
    BusyObjects busy(eggs, count);
    StorageData._tempIndex += count;
    PopupManager::ShowLoadingPanel("loading...");
    Purchase outcome = co_await BuyQuickEgg(order);
    PopupManager::HideLoadingPanel();
    if (outcome == Purchase::Refused) ServerOrderMgr::Drop(order.OrderId);
    if (levelEnd.IsCancelled()) co_return;  // leaving the camp has freed all cells
    StorageData._tempIndex -= count;
    busy.Release();
    if (outcome != Purchase::Done || QuickEnterEgg(count) == 0) co_return;
    ServerOrderMgr::Settle(order.OrderId);
    DrawnObject::CurrentLevel()->ForceAutoSave();
}

// ---- Out ----

Ref<DrawnObject> EggStorageMgr::ExitEgg(int index, Ptr<MatchObjectDefinition> egg) {
    if (!egg || index >= StorageData.TotalSize || StorageData.EggsInStorage[index] != egg) return {};
    Vector2 place =
        _drawnShip ? Vector2(_drawnShip->DrawnCenter()) : Vector2(GlobalDefine::Get().EggStoragePosition);
    Ref<DrawnObject> object =
        DrawnObject::CreateAtPointAndSwoopToFreeCell(egg->PrefabName, place, CreateReason::Default);
    if (!object) return {};
    StorageData.RemoveEgg(index);
    GameEvent_ExitEggStorage::Fire(index, egg);
    return object;
}

bool EggStorageMgr::CouldSend2Board() {
    return Board::Exists() && !Board::Instance()->BoardTooFullForBeingToHarvest();
}

void EggStorageMgr::QuickExitEgg() {
    bool isAnyOut = false;
    for (int i = 0; i < StorageData.TotalSize && CouldSend2Board(); ++i)
        isAnyOut |= bool(ExitEgg(i, StorageData.EggsInStorage[i]));
    if (isAnyOut) ResetCamera();
}

List<Ref<DrawnObject>> EggStorageMgr::TakeOutForMerge(Ptr<MatchObjectDefinition> egg, int count) {
    std::vector<int> cells;
    for (int i = 0; i < StorageData.TotalSize && int(cells.size()) < count; ++i)
        if (StorageData.EggsInStorage[i] == egg) cells.push_back(i);
    List<Ref<DrawnObject>> eggs;
    if (int(cells.size()) < count || !eggStorageSetting.MergeInBook) return eggs;
    if (!Board::Exists() || Board::Instance()->BoardTooFullForCount(count + 1)) {
        ToastMgr::Toast(Texts::Info_NeedMoreSpace());
        return eggs;
    }
    for (int cell : cells)
        if (Ref<DrawnObject> object = ExitEgg(cell, egg); object && object->Definition == egg)
            eggs.Add(object);  // otherwise it is in a bubble
    return eggs;
}

Task<> EggStorageMgr::RemoveEgg(int index, Ptr<MatchObjectDefinition> egg) {
    if (eggStorageSetting.ExitConfirm) {
        auto question = ModalDialogDefinition_FocusObj::Create(Localization::Get(k_title),
                                                               Format(Texts::ExitEggConfirm(), egg->Name()));
        question->FocalObject = egg->PrefabName;
        question->ShowRaysForFocalObject = true;
        if (!co_await PopupManager::ShowAsync(question)) co_return;
    }
    if (!Board::Exists()) co_return;
    if (!CouldSend2Board()) co_return ToastMgr::Toast(Texts::Info_NeedMoreSpace());
    if (!ExitEgg(index, egg)) co_return ReportFault("移除失败!");
    _exitEggAtPopupMode = Game::IsModalShowingInLevel();
    if (!_exitEggAtPopupMode) ResetCamera();
}

void EggStorageMgr::ResetCamera() {
    constexpr float k_zoom = 7;  // shows the boats and the shore
    _exitEggAtPopupMode = false;
    Ref<CameraManager> camera = CameraManager::Instance();
    Ref<DrawnObject> ship =
        DrawnObject::FindOfType(MatchObjectDefinition::Find(TemplateNames::kPrefabName_Zozi_Ship));
    if (!ship) ship = _drawnShip;
    if (!camera || !ship) return;
    camera->CenterOn(ship);
    camera->SetZoom(k_zoom);
}

// ---- The storage and its cells ----

namespace {
void TakeBalances(const ServerBalances& balances) {
    Currencies::SetCurrencyAmount(CurrencyID::Steam, balances.Steam);
    Currencies::SetCurrencyAmount(CurrencyID::EggStorage, balances.EggStorage);
}
}  // namespace

Task<bool> EggStorageMgr::TryUnlockStorage() {
    auto question = ModalGeneric2ButtonDefinition::Create(Localization::Get(k_title),
                                                          Format(Texts::ES_UnlockWindowTips(), UnlockPoint));
    if (!co_await PopupManager::ShowAsync(question)) co_return false;
    auto balances = co_await Fen_Server::GetInstance().UnlockStorage();
    if (!balances) co_return false;  // the player has been told why
    TakeBalances(*balances);
    if (EggStorageDTO* known = KnownToServer()) known->Unlock = true;
    StorageData.IsUnlocked = true;
    co_return true;
}

Task<> EggStorageMgr::ConfirmUnlock(int count, std::optional<QuickEggOrder> order) {
    auto [size, balances] = co_await Fen_Server::GetInstance().UnlockCell(count, order);
    if (balances) TakeBalances(*balances);
    if (size < 1) co_return;
    if (order) ServerOrderMgr::Settle(order->OrderId);
    if (EggStorageDTO* known = KnownToServer()) known->Size = size;
    StorageData.UnlockCellWithServer(size);
}

int EggStorageMgr::GetMaxCellUnlocked() const {
    int most = StorageData.LockedSize() - 2;  // two cells of each block aren't sold for points
    if (most < 1) return 0;
    int price = std::max(TableValues::Get().EggStorage_CellUnlockCost, 1);
    int count = std::max(std::min(most, Currencies::GetCurrencyAmount(CurrencyID::EggStorage) / price), 1);
    // Stop at a cell that isn't sold for points: those behind it couldn't be used yet.
    for (int i = 1; i < count; ++i)
        if (EggStorageCellDef::TypeOf(StorageData.TotalSize + 1 + i) != EggStorageCellDef::Points) return i;
    return count;
}

void EggStorageMgr::TryUnlockCell(int index) {
    using Def = EggStorageCellDef;
    int type = Def::TypeOf(index + 1), first = StorageData.TotalSize;
    // Points can buy several cells at once, so tapping any of these counts as tapping the first.
    if (type == Def::Points ? Def::TypeOf(first + 1) != Def::Points : index != first)
        return ToastMgr::Toast(Texts::UnlockPreviousGridFirst());
    if (type == Def::Points) return PopupManager::Show("EggStorage_Points");
    if (type == Def::Gold) return UnlockByGold(index).Forget();
    if (m_film && !m_film.IsDone()) return;  // its reward may still be on the way
    m_film = UnlockByFilm(index);
    m_film.Forget();
}

Task<> EggStorageMgr::UnlockByGold(int index) {
    int cost = EggStorageCellDef::S().Map.At(index + 1).UnlockCost;
    auto question = Make<ModalConfirmPurchaseDefinition>(Texts::Dialog_ConfirmPurchase_Header(),
                                                         Format(Texts::ESUnlockByGold(), cost),
                                                         CurrencyID::Premium, cost);
    if (!co_await PopupManager::ShowAsync(PurchasePresets::PurchaseConfirmation(question))) co_return;
    if (!Currencies::CanAfford(CurrencyID::Premium, cost))
        co_return ToastMgr::Toast(Texts::ResourceNotEnough());
    if (index != StorageData.TotalSize) co_return;
    Currencies::Charge(CurrencyID::Premium, cost, EnumEconSpendType::UNLOCK_EGG_CELL);
    StorageData.UnlockCellByGold(index + 1);
    ZoSaveLoad::SavePlayerData();
}

Task<> EggStorageMgr::UnlockByFilm(int index) {
    auto isRewarded = co_await ReRir::ShowRewardVideoWithPopupNew(Texts::ESUnlockByAds(), "UnlockEggStorage");
    if (!isRewarded.value_or(false)) co_return;
    StorageData.UnlockCellByAds(index + 1);
    ZoSaveLoad::SavePlayerData();
}

Task<int> EggStorageMgr::LocateChainId(std::string chain) {
    if (eggStorageSetting.LocateConfirm) {
        const auto& breeds = DragonBreedLoader::S().breeds;
        int breed = breeds.FindIndex([&](const DragonBreed& each) { return each.id == chain; });
        if (breed < 0) {
            ReportFault("找不到id为" + chain + "的链!");
            co_return -1;
        }
        auto question = ModalGeneric2ButtonDefinition::Create(
            Localization::Get(k_title),
            Format(Texts::LocateEggConfirm(), Localization::Get(breeds[breed].shortNameKey)));
        question->CloseWithExternalTap = false;
        if (!co_await PopupManager::ShowAsync(question)) co_return -1;
    }
    StorageData.Arrange(false);
    co_return StorageData.GetIndexByChain(chain) / std::max(TableValues::Get().EggStorage_CellsPerRow, 1);
}

// ---- Its places in the game ----

void EggStorageMgr::FollowGame() {
    ZoSaveLoad::S()._lazySaveDatas.Set(k_dataFile, &Static<EggStorageDataLazySave>());
    GameEventLevelEvent::Listen(+[](Ref<Level> level, EnumLevelEvent event) {
        if (event == EnumLevelEvent::Enter && level && level->IsHomeLevel()) GetInstance().EnterHome();
    });
    GameEventPopupWindowChanged::Listen(+[](bool isOpen) {
        if (!isOpen && GetInstance()._exitEggAtPopupMode) GetInstance().ResetCamera();
    });
}

void EggStorageMgr::Register() {
    RegisterTable<EggStorageCellDef>(ExcelTextDatabase::kESCell);
    LoadScript::Read(LoadScriptID::Globals, &EggStorageCellDef::LoadCellDefs);
    LoadScript::Read(LoadScriptID::Globals, &FollowGame);
    // Must follow the orders, which are loaded with the player's record.
    LoadScript::Restore(LoadScriptID::LoadEggBank, [] {
        ZoSaveLoad::Restore<SaveData_EggStorageData>(k_dataFile, [](const auto& data) {
            auto setting = ZoSaveLoad::LoadIfSound<SaveData_EggStorage>(k_settingFile);
            GetInstance().Init(data.value_or(SaveData_EggStorageData()),
                               setting.value_or(SaveData_EggStorage()));
        });
    });
    SteamFeature::All().Set(SteamFeature::EggStorage,
                            {k_ship, [] { return GetInstance().StorageData.HasShown.Get(); },
                             [] { GetInstance().ShowEggStorage(); }});
    CustomCalls::Register("CustomCall_OnTapEggStorage", [](Ref<DrawnObject>, CallDetails) {
        OnTap();
        return true;
    });
    RegisterComponent<Component_EggStorageShip>();
    RegisterComponent<Component_HUD_EggStorageBtn>();
    RegisterComponent<Component_EggStorageCell>();
    RegisterComponent<Component_NGUI_EggStorage>();
    RegisterComponent<Component_NGUI_EggStorageConfirm>();
    RegisterComponent<Component_NGUI_EggStorageSetting>();
    RegisterComponent<Component_NGUI_ESAutoSelect>();
    RegisterComponent<Component_NGUI_ESQuickAction>();
    MagicAction::Checks().Set("IsESUnlocked", [] { return GetInstance().IsOpen(); });
    InfoBarTool::Add({"QuickEgg",
                      [](DrawnObject& object) {
                          return Game::InHomeCampArea() && GetInstance().IsOpen() &&
                                 !MagicPoolMgr::Instance().IsActive(MagicPoolMgr::k_quickEgg) &&
                                 object.IsFree() && !object.IsOrnament() &&
                                 object.HasCategory(CategoryID::Storable);
                      },
                      [](const Ref<DrawnObject>& object) {
                          if (object->Idle() || object->State() == MatchStateID::PostSwoopStillSelected)
                              GetInstance().QuickEnterDrawnObject(object);
                      }});
    Console::AddValue("stored",
                      [] { return std::to_string(GetInstance().StorageData.StorageUsedCnt.Get()); });
    Console::AddValue("cells", [] { return std::to_string(GetInstance().StorageData.TotalSize.Get()); });
}
