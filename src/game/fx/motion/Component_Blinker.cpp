#include "fx/motion/Component_Blinker.h"

#include "core/app/Faults.h"
#include "engine/core/Scene.h"
#include "engine/core/Time.h"
#include "engine/drawing/SpriteRenderer.h"
#include "engine/ui/UiSprite.h"
#include "foundation/ChanceBag.h"

void Component_Blinker::Start() {
    m_eyelids = GetComponent<SpriteRenderer>();
    if (!m_eyelids) m_eyelids = GetComponent<UiSprite>();
    if (!m_eyelids) {
        ReportFault("Component_Blinker needs a SpriteRenderer or a UiSprite on its node: " +
                    GetNode()->Path());
        return Destroy(Ref<Component>(this));
    }
    m_blinkDelay = Timer(k_blinkTimeLong);
}

void Component_Blinker::Update() {
    if (!m_eyelids) return;
    if (!m_firstUnblinkHappened) return TryFirstUnblink();
    m_blinkDelay.Update(Time::Delta());
    if (m_blinkDelay.Going()) return;
    if (!m_blinking) {
        m_blinking = true;
        m_eyelids->SetEnabled(true);
        return;
    }
    m_blinkDuration.Update(Time::Delta());
    if (!m_blinkDuration.Going()) OpenEyes();
}

void Component_Blinker::TryFirstUnblink() {
    if (m_firstUnblinkHappened || m_updatesToFirstUnblink-- > 1) return;
    m_firstUnblinkHappened = true;
    OpenEyes();
}

void Component_Blinker::OpenEyes() {
    static const ChanceBag<RangeF> chances{
        {k_blinkTimeShort, 0.3f}, {k_blinkTimeMedium, 0.5f}, {k_blinkTimeLong, 0.7f}};
    m_eyelids->SetEnabled(false);
    m_blinkDuration.Reset();
    m_blinkDelay.Set(chances.Random());
    m_blinking = false;
}
