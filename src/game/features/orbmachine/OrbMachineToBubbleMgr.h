#pragma once
#include "engine/core/Object.h"
#include "engine/core/Observable.h"
#include "engine/core/Static.h"
#include "engine/core/Task.h"
#include "features/orbmachine/IOrbMachineMgr.h"

/// The mode in which taps wrap the camp's things into bubbles. If no bubble is made for a while, asks the
/// player whether to end it.
class OrbMachineToBubbleMgr : public Object, public IOrbMachineMgr {
public:
    static OrbMachineToBubbleMgr& Instance() { return Static<OrbMachineToBubbleMgr>(); }

    Observable<bool> InBubbleMode = false;

    void SetToBubbleMode(bool enabled);
    /// Call it when a bubble has been made.
    void ToOrbComplete();
    void OnExitHome() override { SetToBubbleMode(false); }
    void OnTick(double time) override;

private:
    Task<> ShowAutoClosePanel();

    double _startTime = 0;  // game time of the last bubble or the mode's start, in seconds
};
