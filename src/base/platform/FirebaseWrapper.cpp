#include "platform/FirebaseWrapper.h"

#include "engine/core/Static.h"

namespace {
class DummyFirebase : public IFirebase {
public:
    bool IsEnabled() const override { return true; }
    void WaitCompleteOrTimeout(const Callback<void(bool)>& callback, int64_t) override { callback(true); }
    void SetDefaultRemoteConfig(Map<std::string, Json> defaults) override {
        m_defaults = std::move(defaults);
    }
    void GetRemoteConfig(const std::string& key, const Callback<void(const Json&)>& callback) override {
        callback(m_defaults.Get(key));
    }
    std::string GetStatus() const override { return ""; }

private:
    Map<std::string, Json> m_defaults;
};
}  // namespace

IFirebase& FirebaseWrapper::Ins() {
    return Static<DummyFirebase>();
}
