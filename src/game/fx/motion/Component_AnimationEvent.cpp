#include "fx/motion/Component_AnimationEvent.h"

#include "engine/core/Waits.h"

void Component_AnimationEvent::Describe(Fields<Component_AnimationEvent>& fields) {
    fields.Handler<&Component_AnimationEvent::OnEvent_Start>()
        .Handler<&Component_AnimationEvent::OnEvent_Middle>()
        .Handler<&Component_AnimationEvent::OnEvent_Close>()
        .Handler<&Component_AnimationEvent::OnClose>();
}

void Component_AnimationEvent::AddListener(const Listener& listener) {
    if (!_onAnimationEvent.Contains(listener)) _onAnimationEvent.Add(listener);
}

void Component_AnimationEvent::OnEvent(EventTime eventTime) {
    _eventTime_Current = eventTime;
    auto listeners = _onAnimationEvent;  // a listener may remove itself
    listeners(eventTime);
}

Task<bool> Component_AnimationEvent::WaitComplete() {
    co_return co_await OrCancelled(Until({this, [this] { return _eventTime_Current == EventTime::Close; }}));
}
