#pragma once
#include "engine/core/CallbackList.h"
#include "engine/core/Map.h"
#include "engine/core/Shared.h"

/// A small event bus owned by one object: listeners by key, each at most once, which receive
/// the key and some data.
template <class K, class D>
class EventBroadcaster {
public:
    using Listener = Callback<void(K, D)>;

    void AddListener(const K& eventType, const Listener& callBack) {
        Shared<Listeners>& listeners = m_listeners.GetOrAdd(eventType);
        if (!listeners) listeners = Make<Listeners>();
        if (!listeners->list.Contains(callBack)) listeners->list.Add(callBack);
    }
    void RemoveListener(const K& eventType, const Listener& callBack) {
        if (Shared<Listeners> listeners = m_listeners.Get(eventType)) listeners->list.Remove(callBack);
    }
    void FireListeners(const K& eventType, D optionalData) {
        if (Shared<Listeners> listeners = m_listeners.Get(eventType))
            listeners->list(eventType, optionalData);
    }
    /// A running call still uses the old listeners.
    void ResetListeners() { m_listeners.Clear(); }

private:
    struct Listeners : Object {
        CallbackList<K, D> list;
    };
    Map<K, Shared<Listeners>> m_listeners;
};

/// The same for any object with a `Broadcaster`.
struct ListenableExtensions {
    static void AddListener(auto& instance, const auto& eventType, const auto& callBack) {
        instance.Broadcaster.AddListener(eventType, callBack);
    }
    static void RemoveListener(auto& instance, const auto& eventType, const auto& callBack) {
        instance.Broadcaster.RemoveListener(eventType, callBack);
    }
    static void FireListeners(auto& instance, const auto& eventType, const auto& optionalData) {
        instance.Broadcaster.FireListeners(eventType, optionalData);
    }
    static void ResetListeners(auto& instance) { instance.Broadcaster.ResetListeners(); }
};
