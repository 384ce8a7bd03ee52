#include "events/currency/EventCurrencyMgr.h"

#include "commerce/event/EventShopMgr.h"
#include "core/game/Game.h"
#include "core/services/ZoServices.h"
#include "engine/core/JsonCodec.h"
#include "engine/core/Log.h"
#include "engine/core/Waits.h"
#include "engine/script/Console.h"
#include "engine/text/DateTime.h"
#include "engine/text/Numbers.h"
#include "events/live/ZoEventManager.h"
#include "events/screens/Component_NGUI_EventBar.h"
#include "fx/FloatingText.h"
#include "level/ConfigMgr.h"
#include "level/LevelData.h"
#include "loot/PickUps.h"
#include "objects/behaviours/CustomCalls.h"
#include "objects/merge/DrawnObject.h"
#include "objects/merge/MatchObjectDefinition.h"
#include "save/store/IPersistencyService.h"
#include "save/store/PlayersNotes.h"
#include "server/client/ErrorMessage.h"
#include "server/client/Fen_Server.h"
#include "server/client/Outcome.h"
#include "server/client/QuickEggOrder.h"

namespace {
constexpr const char* k_store = "G_EventCurrencyData";
constexpr const char* k_isBookedAlready = "E1";

/// The amount is in its first register.
bool EarnPoints(Ref<DrawnObject> object, CallDetails) {
    const auto& registers = object->OriginalDefinition->RegisterStrings;
    auto amount = registers.empty() ? std::nullopt : TryParse<int>(registers[0]);
    if (amount)
        EventCurrencyMgr::Instance().AddEventCurrency(object->Guid(), *amount);
    else
        LogError("the number of event points is missing for the object: " + object->ToString());
    return bool(amount);
}

/// Tickets count towards the event's rewards, and its shop takes them. In the camp each is worth a coin.
bool TapTicket(Ref<DrawnObject> object, CallDetails) {
    if (Game::InAHomeArea()) return PickUpAsCoins(object, 1);
    if (!ZoEventManager::GetEventSaveDataForCurrentEvent()) return false;
    int points = int(object->Strength());
    Vector3 place = object->m_root->Position();
    auto arrive = [=] {
        if (!object->TrySetToSetToDying(DeathReasonID::ReachedTarget, true)) return;
        ZoEventManager::RecieveEventCurrency(points, place);
        Component_NGUI_EventBar::ShowIncrease();
        EventCurrencyMgr::Instance().AddEventCurrency(object->Guid(), points);
    };
    Ref<Node> bar = Component_NGUI_EventBar::Place();
    if (!FlyToCounter(object, bar, {object, arrive})) return false;
    FloatingText::CreateEventCurrencyAtLocation(place, points, bar);
    return true;
}
}  // namespace

void KnownEventCurrency::OnChanged() {
    m_amount = Amount;
    m_chargers = ChargerCnt;
}

EventCurrencyMgr::EventCurrencyMgr() {
    auto saved = FromJsonText<Map<std::string, EventCurrency>>(ZoServices::GetDB().GetString(k_store));
    if (!saved) return;
    for (const auto& [level, points] : *saved) {
        auto& known = *eventCurrencies.Set(level, std::make_unique<KnownEventCurrency>());
        static_cast<EventCurrency&>(known) = points;
        known.OnChanged();
    }
}

// ---- What is known ----

Ptr<KnownEventCurrency> EventCurrencyMgr::GetCurrency(const ZoEventDefinition& event) {
    const std::string& level = event.GetLevelId();
    if (level.empty()) return nullptr;
    auto& entry = eventCurrencies.GetOrAdd(level);
    if (!entry) entry = std::make_unique<KnownEventCurrency>();
    KnownEventCurrency& points = *entry;
    if (points.EventID != event.GetID()) {
        static_cast<EventCurrency&>(points) = {
            .LevelName = level, .EventID = event.GetID(), .Stamp = event.StartTimeStamp()};
        points.m_isSynced = points.m_isAsked = false;
        points.OnChanged();
        EventShopMgr::SellAnew(event);
    }
    if (!points.m_isSynced && !points.m_isAsked) {
        points.m_isAsked = true;
        Query(level, points.EventID, points.Stamp).Forget();
    }
    return &points;
}

void EventCurrencyMgr::AskAgain(const ZoEventDefinition& event) {
    if (Ptr<KnownEventCurrency> points = GetCurrency(event)) points->m_isSynced = false;
    GetCurrency(event);
}

Ptr<KnownEventCurrency> EventCurrencyMgr::GetCurrentCurrency() {
    const auto& event = ZoEventManager::S().eventDefinition;
    return event ? GetCurrency(*event) : nullptr;
}

Task<> EventCurrencyMgr::Query(std::string levelName, std::string eventId, int64_t stamp) {
    auto [answer, error] =
        co_await Fen_Server::GetInstance().QueryEventCurrencyFromServer(levelName, eventId, stamp);
    if (!answer) co_await DelayUnscaled(1);  // views ask for the points in every frame
    KnownEventCurrency& points = *Instance().eventCurrencies.At(levelName);
    if (points.EventID != eventId) co_return;  // the next event's points are requested separately
    points.m_isAsked = false;
    if (answer) Instance().UpdateData(*answer);
}

void EventCurrencyMgr::UpdateData(const std::string& levelName, int amount, int total, int chargers) {
    auto* entry = eventCurrencies.Find(levelName);
    if (!entry) return;
    KnownEventCurrency& points = **entry;
    if (points.m_isSynced && total < points.Total) return;  // a later answer arrived first
    points.Amount = amount;
    points.Total = total;
    points.ChargerCnt = chargers;
    points.m_isSynced = true;
    points.OnChanged();
    Map<std::string, EventCurrency> all;
    for (const auto& [level, known] : eventCurrencies) all.Set(level, *known);
    ZoServices::GetDB().SetString(k_store, ToJson(all).Text(), true);
}

// ---- Gains ----

void EventCurrencyMgr::OnEnterEvent(const std::string& levelId) {
    currentEvent = ZoEventManager::S().eventDefinition;
    auto points = GetCurrentCurrency();
    if (!points) return LogError("EventCurrency is null: " + levelId);
    if (const LevelData* level = ConfigMgr::Instance()->GetLevels().Get(points->LevelName))
        ReSendCurrency2Server(level->GetEventCurrencyOrders());
}

void EventCurrencyMgr::AddEventCurrency(uint64_t guid, int amount) {
    AddEventCurrency("EC_" + std::to_string(guid), amount);
}

void EventCurrencyMgr::AddEventCurrency(const std::string& orderId, int amount) {
    if (!currentEvent) return LogError("[活动积分]未设置当前的活动定义");
    Book(orderId, amount, currentEvent).Forget();
}

void EventCurrencyMgr::ReSendCurrency2Server(const List<QuickEggOrder>& orders) {
    for (const QuickEggOrder& order : orders) AddEventCurrency(order.OrderId, order.EggCnt);
}

Task<> EventCurrencyMgr::Book(std::string orderId, int amount, Shared<ZoEventDefinition> event) {
    const std::string level = event->GetLevelId();
    const LevelData* data = ConfigMgr::Instance()->GetLevels().Get(level);
    if (data) data->AddCurrencyOrder(orderId, amount);
    auto [answer, error] = co_await Fen_Server::GetInstance().AddEventCurrency(
        amount, level, event->GetID(), event->StartTimeStamp(), orderId);
    if (answer) Instance().UpdateData(level, answer->Amount, answer->Total, answer->ChargerCnt);
    if (data && (!error || error->ErrorCode == k_isBookedAlready)) data->CompleteCurrencyOrder(orderId);
}

void EventCurrencyMgr::Register() {
    PlayersNotes::Add(k_store);
    CustomCalls::Register("CustomCall_EventCurrencyTapped", &TapTicket);
    CustomCalls::Register("Destroyed_CreateEventBonusDirectly", &EarnPoints);
    CustomCalls::Register("Destroyed_CreateEventBonus", [](Ref<DrawnObject> object, CallDetails details) {
        return details.deathReason == DeathReasonID::NoHPLeft && EarnPoints(object, details);
    });
    // Another player may have a different number of points.
    Game::S().reloadActions.Add(+[] {
        for (const auto& entry : Instance().eventCurrencies) entry.value->m_isSynced = false;
    });
    Console::AddValue("event points", [] {
        auto points = Instance().GetCurrentCurrency();
        return points ? std::to_string(points->Amount) : "none";
    });
    // eventpoints AMOUNT: as if a thing had given them.
    Console::AddCommand("eventpoints", [](const std::vector<std::string>& words) {
        Instance().AddEventCurrency(uint64_t(DateTime::UtcNow().ToUnixSeconds()), Parse<int>(words.at(0)));
    });
}
