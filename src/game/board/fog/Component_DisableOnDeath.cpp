#include "board/fog/Component_DisableOnDeath.h"

#include "board/fog/Component_FilledWithDeath.h"
#include "engine/core/Waits.h"

void Component_DisableOnDeath::Describe(Fields<Component_DisableOnDeath>& fields) {
    fields.Require<&Component_DisableOnDeath::target>();
}

void Component_DisableOnDeath::OnEnable() {
    m_stopped = target && !target->IsActiveSelf();
    Watch().Forget();
}

Task<> Component_DisableOnDeath::Watch() {
    CancelToken whileOn = WhileOn();
    while (target) {
        bool isDead = bool(GetComponent<Component_FilledWithDeath>());
        if (isDead != m_stopped) {
            target->SetActive(!isDead);
            m_stopped = isDead;
        }
        co_await Delay(1, whileOn);
    }
}
