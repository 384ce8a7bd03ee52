#pragma once

/// Videos that the player may watch for a reward.
struct IAdvertising {
    virtual ~IAdvertising() = default;
    virtual bool IsRewardedVideoPlaying() const = 0;
};
