#pragma once
#include "assets/IAssetBundleLoader.h"
#include "engine/core/Event.h"

/// One load of a bundle, shared by everyone who asks for it while it runs. Each of them is called back once.
class BundleOperation : public Object {
public:
    enum class State { Loading, Complete, Canceled };

    BundleOperation(std::string name, Shared<BundleLoad> load)
        : BundleName(std::move(name)), m_load(std::move(load)) {}

    const std::string BundleName;
    bool IsCompleted() const { return m_state != State::Loading; }
    float GetProgress() const { return IsCompleted() ? 1 : m_load->Progress(); }
    /// Calls back at once if the load has ended.
    void AddCallback(const IAssetBundleLoader::Loaded& callback);
    /// Those who are waiting get none now. A bundle that still arrives is unloaded.
    void Cancel();
    /// Ends with the load.
    Task<> Run();

private:
    void End(State state, Shared<Bundle> bundle);

    Shared<BundleLoad> m_load;
    State m_state = State::Loading;
    Shared<Bundle> m_bundle;
    Event<std::string, Shared<Bundle>> m_callbacks;
};
