#pragma once
#include "engine/core/CallbackList.h"
#include "engine/core/Component.h"
#include "engine/core/Enum.h"
#include "engine/core/Task.h"

/// Passes on events from an animation's clips: start, middle and close.
class Component_AnimationEvent : public Component {
public:
    ENUM_IN_CLASS(EventTime, Start, Middle, Close)
    using Listener = Callback<void(EventTime)>;

    /// Adding a listener twice has no effect.
    void AddListener(const Listener& listener);
    void RemoveListener(const Listener& listener) { _onAnimationEvent.Remove(listener); }
    void OnEvent(EventTime eventTime);
    /// Waits for the close event, unless it has already come; true if the component was destroyed first.
    Task<bool> WaitComplete();

    /// Clips call "OnEvent_Start", "OnEvent_Middle" and "OnEvent_Close"; "OnClose" is ignored.
    static void Describe(Fields<Component_AnimationEvent>& fields);

private:
    void OnEvent_Start() { OnEvent(EventTime::Start); }
    void OnEvent_Middle() { OnEvent(EventTime::Middle); }
    void OnEvent_Close() { OnEvent(EventTime::Close); }
    void OnClose() {}

    CallbackList<EventTime> _onAnimationEvent;
    EventTime _eventTime_Current = EventTime::Start;
};
