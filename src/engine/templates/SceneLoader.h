#pragma once
#include <string>
#include <string_view>

#include "engine/core/Event.h"
#include "engine/core/Shared.h"
#include "engine/core/Task.h"

/// Loads a scene: reads it on a worker, then activates it at the start of a frame.
class SceneLoad : public Object {
public:
    const std::string& Name() const { return m_name; }
    /// 0 to 0.9 while reading, 1 once it is active.
    float Progress() const { return m_isActive ? 1 : m_isRead ? 0.9f : 0; }
    bool IsDone() const { return m_isActive; }
    /// While false, the scene waits at 0.9.
    void AllowActivation(bool allowed) { m_isAllowed = allowed; }
    /// Completes in the frame of the activation, before its updates.
    Task<> Done() const { return m_done.GetTask(); }

private:
    friend class SceneLoader;
    std::string m_name;
    bool m_isRead = false, m_isAllowed = true, m_isActive = false;
    TaskSource<> m_done;
};

/// Changes the scene: the old nodes are destroyed, except those that are kept; the new ones wake; listeners
/// are called; only then does anything start or update.
struct Scenes {
    /// None for an unknown name, or if another load is under way.
    static Shared<SceneLoad> LoadAsync(std::string_view name);
    /// Active from the next frame on, replacing any load that is under way. False for an unknown name.
    static bool Load(std::string_view name);
    static const std::string& Active();

    static Event<std::string>& ActiveChanged();
    /// The scene's name, and its index among all scenes sorted by name.
    static Event<std::string, int>& Loaded();
    /// Runs before the first scene is loaded. Call it at registration; it can't be undone.
    static void BeforeFirst(void (*run)());
    static void RunBeforeFirst();
};

/// Hooks the loader into the frame.
void RegisterTemplates();
