#pragma once
#include "engine/core/Component.h"
#include "engine/core/Time.h"
#include "engine/drawing/ParticleSystem.h"

/// Starts its node's particles once, after a delay.
class PlayEffectAfterDelay : public Component {
public:
    void Update() override {
        delay -= Time::Delta();
        if (delay > 0) return;
        if (auto particles = GetComponent<ParticleSystem>()) particles->Play();
        SetEnabled(false);
    }
    static void Describe(Fields<PlayEffectAfterDelay>& fields) { fields.Add<&PlayEffectAfterDelay::delay>(); }

private:
    float delay = 20;  // seconds
};
