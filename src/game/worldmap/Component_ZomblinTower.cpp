#include "worldmap/Component_ZomblinTower.h"

#include <utility>

#include "core/app/Faults.h"
#include "core/game/Game.h"
#include "core/objects/Globals.h"
#include "engine/core/Scene.h"
#include "engine/core/Static.h"
#include "engine/core/Waits.h"
#include "engine/motion/Animator.h"
#include "engine/ui/Ui.h"
#include "sound/AudioManager.h"
#include "worldmap/LocationLevels.h"
#include "worldmap/WorldMapManager.h"

// ---- How it moves ----

void Component_ZomblinTower_Anim::Describe(Fields<Component_ZomblinTower_Anim>& fields) {
    fields.Require<&Component_ZomblinTower_Anim::animator>();
}
void Component_ZomblinTower_Anim::Start() {
    animator->Advance(Globals::Random(0, 1));  // out of step with each other
}
void Component_ZomblinTower_Anim::PlayTapAnim() {
    animator->Trigger("Tap");
}
Task<> Component_ZomblinTower_Anim::PlayDestroyAnim() {
    animator->Trigger("Destroy");
    AudioManager::Play("SFX_ZomblinTowerDestroyed");
    return animator->Ended();
}

// ---- The tower ----

void Component_ZomblinTower::Describe(Fields<Component_ZomblinTower>& fields) {
    using T = Component_ZomblinTower;
    fields.Add<&T::type>().Add<&T::tapCount>().Add<&T::isActive>();
    fields.Add<&T::arrow>().Require<&T::animation>().Add<&T::TapTexts>();
}

namespace {
/// Once: if the player leaves before seeing what the level opens, that is repeated, but not the fall.
bool FallsNow(const std::string& level) {
    struct Fallen {
        std::string level;
    };
    return level == Game::S().m_levelIDJustCompletedForFirstTime &&
           std::exchange(Static<Fallen>().level, level) != level;
}
}  // namespace

void Component_ZomblinTower::Start() {
    HideTapText();
    std::string level = WorldMapManager::GetLevelOfTower(GetNode()->Name());
    if (level.empty()) ReportFault("No level brings down the tower " + GetNode()->Name());
    bool isDown = level.empty() || WorldMapManager::IsLevelCompleted(level);
    isActive = !isDown && LocationLevels{level}.IsUnlocked();
    Show(arrow, isActive);
    if (isDown && !level.empty() && FallsNow(level))
        Fall().Forget();
    else
        Show(GetNode(), !isDown);
}

/// Happens before the won level reveals its places.
Task<> Component_ZomblinTower::Fall() {
    constexpr double k_untilSeen = 0.4;  // seconds
    isFalling = true;
    co_await Delay(k_untilSeen, GetDestroyToken());
    co_await animation->PlayDestroyAnim();
    Show(GetNode(), false);
}

void Component_ZomblinTower::On_GameObject_Tapped() {
    if (isFalling) return;  // shaking would interrupt the fall
    animation->PlayTapAnim();
    AudioManager::Play("SFX_Bundle_ZomblinTowerDamaged");
    // They are close together, so only one speaks at a time.
    for (const Ref<Component_ZomblinTower>& tower : FindComponents<Component_ZomblinTower>())
        tower->HideTapText();
    CycleTapText();
    ++tapCount;
    HideTextLater().Forget();
}

void Component_ZomblinTower::CycleTapText() {
    for (size_t i = 0; i < TapTexts.size(); ++i) Show(TapTexts[i], i == size_t(tapCount) % TapTexts.size());
}
void Component_ZomblinTower::HideTapText() {
    for (const Ref<Node>& text : TapTexts) Show(text, false);
}
Task<> Component_ZomblinTower::HideTextLater() {
    constexpr double k_textSeconds = 2;
    int tap = tapCount;
    co_await Delay(k_textSeconds, GetDestroyToken());
    if (tap == tapCount) HideTapText();  // otherwise another tap has shown a new text
}
