#include "objects/behaviours/WorkableOn.h"

#include "engine/ui/Ui.h"
#include "engine/ui/UiProgressBar.h"
#include "objects/behaviours/Component_ProgressMeter.h"
#include "objects/merge/DrawnObject.h"

void WorkableOn::Awake() {
    m_owner = GetComponent<DrawnObject>();
    if (m_owner) m_owner->WorkableComponent = this;
    SetEnabled(false);  // until a dragon works
}

void WorkableOn::AddWorkProgress(float progress) {
    WorkProgress += progress;
    if (Done()) return;
    m_updatesSinceLastProgress = 0;
    SetEnabled(true);
    if (!m_progressMeter) m_progressMeter = m_owner->AttachProgressBar("NGUI_InWorld_ProgressMeter_Build");
}

void WorkableOn::Update() {
    if (++m_updatesSinceLastProgress > 2) {
        if (m_progressMeter) m_owner->DetachProgressBar();
        m_progressMeter = nullptr;
        SetEnabled(false);
    } else if (m_progressMeter) {
        SetValue(m_progressMeter->ProgressBarSlider, PercentDone());
    }
}
