#include "core/start/SceneSheet.h"

#include <algorithm>

#include "engine/core/Scene.h"
#include "engine/core/Static.h"
#include "engine/core/Time.h"
#include "engine/core/Waits.h"
#include "engine/drawing/Backdrop.h"
#include "engine/ui/UiPanel.h"

namespace {
struct InThisScene {
    Ref<SceneSheet> sheet;
};
}  // namespace

void SceneSheet::Awake() {
    SceneStatic<InThisScene>().sheet = this;
}

Task<> SceneSheet::CoverBefore(Shared<SceneLoad> next) {
    constexpr float k_isRead = 0.9f;
    Ref<SceneSheet> sheet = SceneStatic<InThisScene>().sheet;
    if (!next || !sheet) co_return;
    next->AllowActivation(false);
    while (sheet && next->Progress() < k_isRead) co_await NextFrame();
    if (sheet) {
        sheet->m_isLeaving = true;
        sheet->GetNode()->SetActive(true);
    }
    while (sheet && sheet->m_alpha < 1) co_await NextFrame();
    next->AllowActivation(true);  // even if another scene has come by now: all later ones wait for it
}

void SceneSheet::Update() {
    constexpr float k_seconds = 0.25f, k_patience = 2;
    // A scene's first frame is long, and must not swallow the whole fade.
    float seconds = std::min(Time::UnscaledDelta(), 0.05f);
    if (!m_isLeaving) {
        m_waited += seconds;
        Ref<Backdrop> backdrop = FindComponent<Backdrop>();
        bool isDrawn = !backdrop || backdrop->HasPicture();
        if (!isDrawn && m_waited < k_patience) return;
    }
    m_alpha = std::clamp(m_alpha + (m_isLeaving ? seconds : -seconds) / k_seconds, 0.f, 1.f);
    GetComponent<UiPanel>()->SetAlpha(m_alpha);
    if (m_alpha <= 0) GetNode()->SetActive(false);
}
