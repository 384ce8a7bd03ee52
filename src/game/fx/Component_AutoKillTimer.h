#pragma once
#include "engine/core/Component.h"
#include "engine/core/Fields.h"
#include "engine/core/Scene.h"
#include "engine/core/Time.h"

/// Removes its node after a while.
class Component_AutoKillTimer : public Component {
public:
    void Init(float seconds) { SecondsLeftToLive = seconds; }
    void Update() override {
        SecondsLeftToLive -= Time::Delta();
        if (SecondsLeftToLive <= 0) Destroy(GetNode());
    }
    static void Describe(Fields<Component_AutoKillTimer>& fields) {
        fields.Add<&Component_AutoKillTimer::SecondsLeftToLive>();
    }

private:
    float SecondsLeftToLive = 10;
};
