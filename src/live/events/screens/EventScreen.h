#pragma once
#include <vector>

#include "engine/core/Task.h"
#include "foundation/Singleton.h"

class Component_NGUI_EventBar;
struct IEventStatusChecker;

/// A live event on the screen over its own level: its counters and its buttons, which appear once the player
/// has healed enough land.
class EventScreen : public Singleton<EventScreen> {
public:
    /// Checked once per second while an event is played.
    void AddEventStatusChecker(IEventStatusChecker* checker) { _statusCheckers.push_back(checker); }
    void RemoveEventStatusChecker(IEventStatusChecker* checker) { std::erase(_statusCheckers, checker); }
    static void Describe(Fields<EventScreen>& fields);
    static void Register();

    // ---- Only shown while an event is played ----
    Ref<Component_NGUI_EventBar> EventProgressBar;
    Ref<Node> CountdownClock, GachaButton;

private:
    /// For a tap on the event's bar.
    void ToggleEventInfoPanel();
    void GachaButton_Pressed();

    void WatchEvents();
    Task<> EventStatusChecker();
    void UpdateEventUIState(bool force);
    void CheckHealedCellsTriggers();

    std::vector<IEventStatusChecker*> _statusCheckers;
    bool _initialCheck = true;
    bool _wasShopUnlocked = true;  // as of the last check
};
