#pragma once
#include <optional>

#include "account/IChannel.h"
#include "engine/core/Task.h"
#include "platform/sdk/HalyardRecords.h"

/// The device's SDK as the game's shop. While the game is played, it looks twice a minute whether the session
/// at the game's server lasts.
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
