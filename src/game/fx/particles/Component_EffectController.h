#pragma once
#include <vector>

#include "engine/core/Component.h"
#include "engine/core/Fields.h"
#include "engine/core/Static.h"

/// Shows an object's decoration if the player wants effects and the object's land is alive.
class Component_EffectController : public Component {
public:
    struct Statics {
        bool EffectEnabled = true;  // the player's setting
    };
    static Statics& S() { return Static<Statics>(); }
    static void OpenEffect() { S().EffectEnabled = true; }
    static void CloseEffect() { S().EffectEnabled = false; }

    void Start() override;
    void Update() override;
    bool NeedShowEffect() const;
    static void Describe(Fields<Component_EffectController>& fields);

private:
    void ShowEffects(bool on);

    std::vector<Ref<Node>> EffectObject;
    bool effectStarted = false;
    float m_secondsToCheck = 0;
};
