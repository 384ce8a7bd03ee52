#include "features/magicpool/MagicPoolMgr.h"

#include <algorithm>

#include "account/AuthMgr.h"
#include "core/events/GameEventMgr.h"
#include "core/events/GameEvents.h"
#include "core/game/Game.h"
#include "core/game/LoadScript.h"
#include "core/game/SavedParts.h"
#include "core/game/TableValues.h"
#include "core/services/ZoServices.h"
#include "data/RowReader.h"
#include "engine/core/Waits.h"
#include "features/orders/ServerOrderMgr.h"
#include "level/Level.h"
#include "level/LevelData.h"
#include "level/LevelUtils.h"
#include "loot/Currencies.h"
#include "objects/behaviours/CustomCalls.h"
#include "objects/merge/DrawnObject.h"
#include "popups/ToastMgr.h"
#include "save/engine/ZoSaveLoad.h"
#include "save/records/PlayerRecord.h"
#include "save/store/IPersistencyService.h"
#include "save/store/PlayersNotes.h"
#include "server/client/Fen_Server.h"
#include "server/client/UserInfo.h"
#include "services/AnalyticsTypes.h"
#include "text/ScriptLocalization.h"

namespace Texts = ScriptLocalization::Script;

namespace {
constexpr uint8_t k_harvestPause = 1;  // its bit among the unlocked functions
constexpr const char* k_ended = "MagicPoolEnded";

EnumScene KindOf(const Level& level) {
    return level.Data.IsAHomeArea      ? EnumScene::Home
           : level.Data.IsEventLevel() ? EnumScene::Event
           : level.Data.IsChallenge    ? EnumScene::Challenge
                                       : EnumScene::Level;
}
}  // namespace

bool MagicPool_ModalDef::Check() {
    return IsIn(MagicPoolMgr::Instance().CurrentSceneEnum(), TableValues::Get().MagicPoolValidScene);
}

namespace {
/// What the server said at the sign-in.
void TakeServerData() {
    if (const UserInfo* player = AuthMgr::Instance().GetGameAccount().GetUserInfo())
        MagicPoolMgr::Instance().SetData(player->MagicPool);
}
}  // namespace

void MagicPoolMgr::Register() {
    AddOrnamentTool();
    PlayersNotes::Add(k_ended);
    RegisterTable<MagicPoolDefinition>(ExcelTextDatabase::kMagicPool);
    RegisterTable<MagicAction>(ExcelTextDatabase::kMagicAction);
    CustomCalls::Register("CustomCall_IsMagicPoolOpened",
                          [](Ref<DrawnObject>, CallDetails) { return Instance().IsOpened(); });
    LoadScript::Read(LoadScriptID::Globals, &MagicPoolDefinition::Load);
    LoadScript::Read(LoadScriptID::LoadPlayerData, &FollowGame);
    SavedParts<SaveData_PlayerData>::AddPairs([](auto& saved, auto copy) {
        copy(saved.m_MagicPoolOpened, Instance().m_isOpened);
        copy(saved.m_MagicPoolFuncOpened, Instance().m_functionsOpened);
    });
}

void MagicPoolMgr::FollowGame() {
    if (ZoServices::IsReady()) Instance().m_ended = ZoServices::GetDB().GetString(k_ended);
    TakeServerData();
    GameEventMgr::Instance().AddEventListener(EVENT_ID::LOGIN_STATUS_CHANGED, &TakeServerData);
    GameEventLevelEvent::Listen(+[](Ref<Level> level, EnumLevelEvent event) {
        MagicPoolMgr& pool = Instance();
        if (event == EnumLevelEvent::Enter && !(pool.m_isOpened && pool.AllFunctionOpened()))
            pool.UpdateOpened(DrawnObject::GetCampDragonPower(false));
        // Makes its button update.
        pool.SetScene(event == EnumLevelEvent::Exit || !level ? EnumScene::World : KindOf(*level));
    });
    GameEventDragonPowerChanged::Listen(+[](int, int power) { Instance().UpdateOpened(power); });
}

void MagicPoolMgr::SetScene(EnumScene scene) {
    if (std::exchange(m_scene, scene) != scene) GameEventSceneChanged::Fire(scene);
}

void MagicPoolMgr::UpdateOpened(int vezPower) {
    if (vezPower >= MagicPoolDefinition::S().MinVezPower) m_isOpened = true;
    if (vezPower >= TableValues::Get().ForbiddenHarvestVezPower) m_functionsOpened |= k_harvestPause;
    for (const auto& action : MagicPoolDefinition::S().Actions)
        if (!IsFunctionOpened(action.value.IdByte()) && action.value.ReasonClosed(vezPower).empty())
            m_functionsOpened |= action.value.IdByte();
}

bool MagicPoolMgr::AllFunctionOpened() const {
    int all = k_harvestPause;
    for (const auto& action : MagicPoolDefinition::S().Actions) all |= action.value.IdByte();
    return (m_functionsOpened & all) == all;
}

bool MagicPoolMgr::WorksHere(const std::string& feature) const {
    Ptr<const MagicAction> action = MagicPoolDefinition::FindAction(feature);
    return action && IsActive(feature) && WorksHere(*action);
}

// ---- What the server says ----

void MagicPoolMgr::SetData(const MagicPool& pool) {
    m_timeTier = pool.time_tier;
    m_level = pool.max_energy_level;
    m_energy = pool.current_energy;
    SetActionInfo(pool.active_feature, pool.remain, false);
}

void MagicPoolMgr::SetLv(int level) {
    m_level = level;
    GameEventMagicPoolChanged::Fire();
}

void MagicPoolMgr::SetActionInfo(int feature, int seconds, bool tell) {
    feature == -1 ? NoteEnd() : NotifyComplete();
    m_activeId = feature == -1 ? "" : std::to_string(feature);
    m_stopStamp = ZoServices::Now() + seconds;
    if (tell) GameEventMagicPoolChanged::Fire();
}

/// For magic that ended by itself.
void MagicPoolMgr::NoteEnd() {
    Ptr<const MagicAction> action = MagicPoolDefinition::FindAction(m_activeId);
    if (action && action->ShowEndPanel) SetEnded(m_activeId);
}
void MagicPoolMgr::SetEnded(const std::string& feature) {
    if (std::exchange(m_ended, feature) != feature) ZoServices::GetDB().SetString(k_ended, feature, true);
}

void MagicPoolMgr::StopAction() {
    m_activeId.clear();
    GameEventMagicPoolChanged::Fire();
}

Task<> MagicPoolMgr::Query() {
    auto answer = co_await Fen_Server::GetInstance().QueryMagicPool();
    if (!answer || !answer->Result) co_return;
    SetData(*answer->Result);
    GameEventMagicPoolChanged::Fire();
}

bool MagicPoolMgr::CheckMPResult(const MagicPoolAction& answer) {
    if (answer.ErrorCode == "M0") ToastMgr::Toast(Texts::UseFeatureError0());
    if (answer.ErrorCode == "M1") ToastMgr::Toast(Texts::UseFeatureError1());
    if (answer.ErrorCode == "M2") ToastMgr::Toast(Texts::UseFeatureError2());
    return answer.ErrorCode.empty();
}

int64_t MagicPoolMgr::GetActiveRemindTime() const {
    return m_stopStamp - ZoServices::Now();
}
int64_t MagicPoolMgr::Max() const {
    auto pool = MagicPoolDefinition::S().Pools.Find(m_level);
    return pool ? pool->PoolLimit : 0;
}
float MagicPoolMgr::Cost() const {
    auto pool = MagicPoolDefinition::S().Pools.Find(m_level);
    return pool ? pool->LevelUpCost : 0;
}
bool MagicPoolMgr::CostsGems() const {
    auto pool = MagicPoolDefinition::S().Pools.Find(m_level);
    return pool && pool->UseGoldLeaves;
}

// ---- What the player does ----

namespace {
/// Otherwise a player who has watched a film for it would wait in vain.
void TellOfNoAnswer(const std::string& error) {
    if (error == "timeout") ToastMgr::Toast(Texts::Server_TimeOut());
}
}  // namespace

Task<> MagicPoolMgr::WatchAds() {
    MPQueryResult answer = co_await Fen_Server::GetInstance().BuyMPByAds();
    if (!answer.Result) co_return TellOfNoAnswer(answer.ErrorCode);
    SetData(*answer.Result);
    GameEventMagicPoolChanged::Fire();
}

Task<> MagicPoolMgr::ChargeBySilver() {
    MPQueryResult answer = co_await Fen_Server::GetInstance().ChargeMagicPoolBySilver();
    if (answer.ErrorCode == "M1") co_return ToastMgr::Toast(Texts::MP_NotEnoughSilverLeaves());
    if (answer.ErrorCode == "M5") co_return ToastMgr::Toast(Texts::MP_Full());
    if (answer.ErrorCode == "timeout") co_return TellOfNoAnswer(answer.ErrorCode);
    if (!answer.ErrorCode.empty()) co_return ToastMgr::Toast("Unknown Error:" + answer.ErrorCode);
    Currencies::SetCurrencyAmount(CurrencyID::Sliver, answer.Silver);
    if (answer.Result) SetData(*answer.Result);
}

Task<> MagicPoolMgr::UpgradeByGoldLeaves(int cost) {
    // Until the last one is settled, the next price is unknown.
    if (!ServerOrderMgr::IsOpen(QuickEggOrder::k_deeperPool) && cost == int(Cost())) {
        QuickEggOrder order = ServerOrderMgr::Create(QuickEggOrder::k_deeperPool, "MP_Level", cost, m_level);
        Currencies::Charge(CurrencyID::Premium, cost, EnumEconSpendType::MAGIC_POOL_UPGRADE);
        if (co_await ServerOrderMgr::OpenCharged(order)) {
            co_await Fen_Server::GetInstance().UpgradeMagicPoolByGold();
            co_await SettleUpgrade(order);
        } else {
            Currencies::Credit(CurrencyID::Premium, cost);
        }
    }
    GameEventMagicPoolChanged::Fire();
}

/// Whether an unanswered request arrived is unknown, but the server knows how deep the pool is.
Task<> MagicPoolMgr::SettleUpgrade(QuickEggOrder order) {
    co_await Until(&Game::IsSettled);
    auto answer = co_await Fen_Server::GetInstance().QueryMagicPool();
    if (!answer || !answer->Result || !ServerOrderMgr::Settle(order.OrderId)) co_return;
    SetData(*answer->Result);
    if (m_level <= order.FeatureId) Currencies::Credit(CurrencyID::Premium, order.EggCnt);
    ZoSaveLoad::SaveAll().Forget();
}

Task<> MagicPoolMgr::StartActionByServer(std::string featureId, int timeTier) {
    MagicPoolAction answer =
        co_await Fen_Server::GetInstance().StartFeature(std::atoi(featureId.c_str()), timeTier);
    if (answer.ErrorCode == "M1") co_return ToastMgr::Toast(Texts::MP_Tips_Switch());
    if (answer.ErrorCode == "M3") co_return ToastMgr::Toast(Texts::MP_No_Energy());
    if (!answer.ErrorCode.empty() || !answer.Result) co_return TellOfNoAnswer(answer.ErrorCode);
    if (answer.Result->active_feature == -1) co_return StopAction();
    m_energy = answer.Result->current_energy;
    m_timeTier = answer.Result->time_tier;
    SetActionInfo(answer.Result->active_feature, answer.Result->remain, true);
}

Task<> MagicPoolMgr::StopActionByServer() {
    if (co_await Fen_Server::GetInstance().StopFeature()) StopAction();
}

Task<> MagicPoolMgr::ConsumeTicket(std::string ticket) {
    m_waitConsumeTickets.push_back(ticket);
    if (co_await Fen_Server::GetInstance().ConsumeUseFeatureTicket(ticket))
        std::erase(m_waitConsumeTickets, ticket);
}
bool MagicPoolMgr::IsTicketUsed(const std::string& ticket) const {
    return std::ranges::count(m_waitConsumeTickets, ticket) > 0;
}
