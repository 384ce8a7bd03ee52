#include "ui/LevelCurtain.h"

#include <algorithm>

#include "core/game/Game.h"
#include "engine/core/Static.h"
#include "engine/core/Time.h"
#include "engine/drawing/AtlasBinder.h"
#include "engine/ui/Ui.h"
#include "engine/ui/UiPanel.h"
#include "level/Level.h"
#include "popups/ToastMgr.h"
#include "text/ScriptLocalization.h"

namespace {
constexpr float k_secondsToOpen = 0.25f, k_secondsToClose = 0.15f;

struct InThisScene {
    Ref<LevelCurtain> curtain;
};
struct BetweenScenes {
    std::string text;
};
}  // namespace

Ref<LevelCurtain> LevelCurtain::Current() {
    return SceneStatic<InThisScene>().curtain;
}

void LevelCurtain::Describe(Fields<LevelCurtain>& fields) {
    fields.Require<&LevelCurtain::m_text>().Require<&LevelCurtain::m_bar>();
    fields.Add<&LevelCurtain::m_percent>();
}

void LevelCurtain::Awake() {
    SceneStatic<InThisScene>().curtain = this;
    // Looks like the one that closed the last scene.
    const std::string& text = Static<BetweenScenes>().text;
    SetText(text.empty() ? ScriptLocalization::Script::Loading() : text);
    SetProgress(1);
}

void LevelCurtain::Close(const std::string& text) {
    m_isLeaving = true;
    if (Ref<ToastMgr> toasts = ToastMgr::Instance()) toasts->ResetCamera();
    GetNode()->SetActive(true);
    SetText(text);
    SetProgress(0);
}

void LevelCurtain::SetText(const std::string& text) {
    ::SetText(m_text, text);
    Static<BetweenScenes>().text = text;
}

void LevelCurtain::SetProgress(float progress) {
    SetValue(m_bar, progress);
    ::SetText(m_percent, std::to_string(int(progress * 100)) + "%");
}

void LevelCurtain::Update() {
    constexpr float k_patience = 2;  // seconds to wait for the pictures
    // The frame that builds the board is long, and must not swallow the whole fade.
    float seconds = std::min(Time::UnscaledDelta(), 0.05f);
    if (m_isLeaving) return Fade(seconds / k_secondsToClose);
    const Shared<Level>& level = Game::S().CurrentLevel;
    bool isVisiting = Game::S().GameState == GameStateID::InFriendCamp;
    if (!Game::InWorld() && !isVisiting && (!level || !level->LoadComplete)) return;
    m_waited += seconds;
    if (IsAllDrawn() || m_waited >= k_patience) Fade(-seconds / k_secondsToOpen);
}

void LevelCurtain::Fade(float change) {
    m_alpha = std::clamp(m_alpha + change, 0.f, 1.f);
    GetComponent<UiPanel>()->SetAlpha(m_alpha);
    if (m_alpha <= 0) GetNode()->SetActive(false);
}

bool LevelCurtain::IsAllDrawn() const {
    const std::vector<std::string>& atlases = AtlasBinder::Named();
    return std::all_of(atlases.begin(), atlases.end(), AtlasBinder::IsBound);
}
