#pragma once
#include "engine/core/Object.h"
#include "engine/core/Observable.h"
#include "engine/core/Static.h"
#include "engine/core/Task.h"
#include "features/orbmachine/IOrbMachineMgr.h"

/// The mode in which taps wrap things of the camp into bubbles. When no bubble was made for long, the player
/// is asked whether he wants to end it.
class OrbMachineToBubbleMgr : public Object, public IOrbMachineMgr {
public:
    static OrbMachineToBubbleMgr& Instance() { return Static<OrbMachineToBubbleMgr>(); }

    Observable<bool> InBubbleMode = false;

    void SetToBubbleMode(bool enabled);
    /// One was made.
    void ToOrbComplete();
    void OnExitHome() override { SetToBubbleMode(false); }
    void OnTick(double time) override;

private:
    Task<> ShowAutoClosePanel();

    double _startTime = 0;  // since when nothing was made, in seconds of the game
};
