#include "ui/LevelCurtain.h"

#include <algorithm>

#include "core/game/Game.h"
#include "engine/core/Scene.h"
#include "engine/core/Time.h"
#include "engine/drawing/AtlasBinder.h"
#include "engine/motion/Animatable.h"
#include "level/Level.h"

void LevelCurtain::Update() {
    constexpr float k_patience = 2, k_secondsToFade = 0.35f;
    const Shared<Level>& level = Game::S().CurrentLevel;
    if (!level || !level->LoadComplete) return;
    // The frame in which the board was built is long; the fade shall not be over with it.
    float seconds = std::min(Time::Delta(), 0.05f);
    m_waited += seconds;
    if (!IsAllDrawn() && m_waited < k_patience) return;
    m_alpha -= seconds / k_secondsToFade;
    GetComponent<Animatable>()->SetAlpha(std::max(m_alpha, 0.f));
    if (m_alpha <= 0) Destroy(GetNode());
}

bool LevelCurtain::IsAllDrawn() const {
    const std::vector<std::string>& atlases = AtlasBinder::Named();
    return std::all_of(atlases.begin(), atlases.end(), AtlasBinder::IsBound);
}
