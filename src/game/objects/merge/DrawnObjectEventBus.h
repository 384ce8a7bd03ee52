#pragma once
#include <string>

#include "engine/core/Callback.h"
#include "engine/core/List.h"
#include "engine/core/Map.h"
#include "engine/core/Static.h"

/// Named notices of one object, for code that only knows its guid.
/// Given; nothing in the game uses it.
class DrawnObjectEventBus {
public:
    static constexpr const char* EVENT_TIMER_EXPIRED = "Event_Timer_expired";
    using NormalFunction = Callback<void()>;

    /// None (logged) unless an object on the board has that guid.
    static Ptr<DrawnObjectEventBus> GetEventBus(uint64_t guid);
    static void RemoveEventBus(uint64_t guid);

    /// Adds each callback only once.
    void AddNormalEvent(const std::string& name, const NormalFunction& function);
    void RemoveNormalEvent(const std::string& name, const NormalFunction& function);
    void TriggerEvent(const std::string& name);

private:
    Map<std::string, List<NormalFunction>> eventTable;
};
