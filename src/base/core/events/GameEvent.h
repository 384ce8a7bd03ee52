#pragma once
#include "engine/core/Event.h"
#include "engine/core/Static.h"

/// An event of the game that any code may fire or listen to without knowing the other side:
/// `class GameEventGoal : public GameEvent<GameEventGoal, Ref<Goal>> {};`
template <class TClass, class... Values>
class GameEvent {
public:
    using Listener = Callback<void(Values...)>;

    static void Listen(const Listener& listener) { Events().Add(listener); }
    /// Removes the last equal listener.
    static void Unlisten(const Listener& listener) { Events().Remove(listener); }
    /// The first failure ends the call and reaches the caller.
    static void Fire(Values... values) { Events()(values...); }
    static void Clear() { Events().Clear(); }

private:
    struct Holder {
        Event<Values...> events;
    };
    static Event<Values...>& Events() { return Static<Holder>().events; }
};
