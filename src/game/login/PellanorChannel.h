#pragma once
#include <optional>

#include "account/IChannel.h"
#include "engine/core/Task.h"
#include "platform/sdk/HalyardRecords.h"

/// The device's SDK as the game's shop. During play, it checks twice a minute that the session at the game's
/// server is still valid.
class PellanorChannel : public Object, public IChannel {
public:
    void OnInit(Callback<void(InitResult)> callback) override;
    void EnterLoginScene() override;
    void EnterGame() override;
    void TryExit(Callback<void()> exit) override;

private:
    Task<> OnAccountChanged(std::optional<AuthAccountInfo> account);
    static Task<> WatchSession();

    bool InLoginScne = false;
};
