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

/// Points as of the server's last answer. Views follow the changes.
class KnownEventCurrency : public EventCurrency {
public:
    Ptr<Observable<int>> GetAmountReactiveProperty() { return &m_amount; }
    Ptr<Observable<int>> GetChargeReactiveProperty() { return &m_chargers; }

private:
    friend class EventCurrencyMgr;
    void OnChanged();

    bool m_isSynced = false;  // whether the server has answered in this run
    bool m_isAsked = false;
    Observable<int> m_amount, m_chargers;
};

/// The player's points in each event level. Only the server changes them: a gain is an order that stays
/// in the level's statistics until the server has recorded it, once. It is sent again whenever the
/// player enters the level.
class EventCurrencyMgr {
public:
    static EventCurrencyMgr& Instance() { return Static<EventCurrencyMgr>(); }
    EventCurrencyMgr();

    /// The player has entered the current event's level, and earns points for it from now on.
    void OnEnterEvent(const std::string& levelId);

    /// Returns what is known, and asks the server for news. None for an event without a level.
    Ptr<KnownEventCurrency> GetCurrency(const ZoEventDefinition& event);
    /// For the current event, if there is one.
    Ptr<KnownEventCurrency> GetCurrentCurrency();

    /// For when something else has changed the server's values.
    void AskAgain(const ZoEventDefinition& event);

    /// The points that a thing gives as it disappears.
    void AddEventCurrency(uint64_t guid, int amount);

    /// Applies an answer from the server.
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
    Map<std::string, std::unique_ptr<KnownEventCurrency>> eventCurrencies;  // by level; never removed
};
