#include "fx/particles/Component_EffectController.h"

#include "board/fog/Component_FilledWithDeath.h"
#include "engine/core/Time.h"

void Component_EffectController::Describe(Fields<Component_EffectController>& fields) {
    fields.Add<&Component_EffectController::EffectObject>();
}
bool Component_EffectController::NeedShowEffect() const {
    return S().EffectEnabled && !GetComponent<Component_FilledWithDeath>();
}
void Component_EffectController::Start() {
    // On dead land, hide the effects in the template, too.
    effectStarted = effectStarted || GetComponent<Component_FilledWithDeath>();
}
void Component_EffectController::Update() {
    m_secondsToCheck -= Time::Delta();
    if (m_secondsToCheck > 0) return;
    m_secondsToCheck = 1;
    ShowEffects(NeedShowEffect());
}
void Component_EffectController::ShowEffects(bool on) {
    if (on == effectStarted) return;
    for (const Ref<Node>& effect : EffectObject)
        if (effect) effect->SetActive(on);
    effectStarted = on;
}
