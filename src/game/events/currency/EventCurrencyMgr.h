#pragma once
#include <memory>

#include "engine/core/List.h"
#include "engine/core/Map.h"
#include "engine/core/Observable.h"
#include "engine/core/Ptr.h"
#include "engine/core/Static.h"
#include "events/live/ZoEventDefinition.h"
#include "server/client/EventCurrency.h"

struct QuickEggOrder;

/// Points as the server last told them. Views follow what changes.
class KnownEventCurrency : public EventCurrency {
public:
    Ptr<Observable<int>> GetAmountReactiveProperty() { return &m_amount; }
    Ptr<Observable<int>> GetChargeReactiveProperty() { return &m_chargers; }

private:
    friend class EventCurrencyMgr;
    void OnChanged();

    bool m_isSynced = false;  // the server was asked in this run
    bool m_isAsked = false;
    Observable<int> m_amount, m_chargers;
};

/// The player's points in each event level. Only the server changes them: a gain is an order that stays with
/// the level's statistics until the server has booked it, once, and is sent again whenever the level is
/// entered.
class EventCurrencyMgr {
public:
    static EventCurrencyMgr& Instance() { return Static<EventCurrencyMgr>(); }
    EventCurrencyMgr();

    /// The player is in the level of the present event, and earns points for it from now on.
    void OnEnterEvent(const std::string& levelId);

    /// At once what is known; the server's word follows. None for an event without a level.
    Ptr<KnownEventCurrency> GetCurrency(const ZoEventDefinition& event);
    /// Of the present event, if there is one.
    Ptr<KnownEventCurrency> GetCurrentCurrency();

    /// Somebody else has changed what the server knows.
    void AskAgain(const ZoEventDefinition& event);

    /// What a thing brings as it goes.
    void AddEventCurrency(uint64_t guid, int amount);

    /// What an answer of the server says.
    void UpdateData(const EventCurrency& answer) {
        UpdateData(answer.LevelName, answer.Amount, answer.Total, answer.ChargerCnt);
    }
    void UpdateData(const std::string& levelName, int amount, int total, int chargers);

    static void Register();

private:
    void AddEventCurrency(const std::string& orderId, int amount);
    void ReSendCurrency2Server(const List<QuickEggOrder>& orders);
    static Task<> Query(std::string levelName, std::string eventId, int64_t stamp);
    static Task<> Book(std::string orderId, int amount, Shared<ZoEventDefinition> event);

    Shared<ZoEventDefinition> currentEvent;
    Map<std::string, std::unique_ptr<KnownEventCurrency>> eventCurrencies;  // by level; none ever goes
};
