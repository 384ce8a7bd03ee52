#pragma once
#include "engine/core/Component.h"
#include "engine/core/Static.h"

class DrawnObject;

/// For developers: keeps tapping or harvesting the object that it is on.
class GM_AutoTap : public Component {
public:
    struct Statics {
        bool HARVEST = true;          // otherwise it taps twice
        float Auto_Tap_Interval = 1;  // seconds
    };
    static Statics& S() { return Static<Statics>(); }
    static void Register();

    void Awake() override;
    void Update() override;

private:
    void Tap();

    Ref<DrawnObject> _drawnObject;
    float timeDelta = 0;  // seconds until the next tap
};
