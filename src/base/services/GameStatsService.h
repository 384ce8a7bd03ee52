#pragma once
#include <string>

#include "core/services/AbstractService.h"
#include "foundation/EventBroadcaster.h"

/// Counters by name, such as "hometotalstar", with listeners. Nothing is saved.
struct IGameStatsService {
    using Listener = Callback<void(std::string key, int value)>;

    virtual ~IGameStatsService() = default;
    virtual void TrackStat(const std::string& key, const Listener& listener) = 0;
    virtual void Update(const std::string& key, int value) = 0;
    virtual void Increment(const std::string& key, int amount) = 0;
};

class GameStatsService : public AbstractService, public IGameStatsService {
public:
    void TrackStat(const std::string& key, const Listener& listener) override {
        if (!key.empty()) m_broadcaster.AddListener(key, listener);
    }
    void Update(const std::string& key, int value) override {
        if (key.empty()) return;
        m_values.Set(key, value);
        m_broadcaster.FireListeners(key, value);
    }
    void Increment(const std::string& key, int amount) override { Update(key, m_values.Get(key) + amount); }

private:
    Map<std::string, int> m_values;
    EventBroadcaster<std::string, int> m_broadcaster;
};
