#pragma once
#include "engine/core/Component.h"
#include "engine/core/Static.h"

class DrawnObject;

/// For developers: taps or harvests the thing that it was added to, again and again.
class GM_AutoTap : public Component {
public:
    struct Statics {
        bool HARVEST = true;          // else it taps twice
        float Auto_Tap_Interval = 1;  // seconds
    };
    static Statics& S() { return Static<Statics>(); }
    static void Register();

    void Awake() override;
    void Update() override;

private:
    void Tap();

    Ref<DrawnObject> _drawnObject;
    float timeDelta = 0;  // seconds to the next tap
};
