#include "core/objects/Globals.h"

#include "core/app/FablecrestAppConfig.h"
#include "core/game/Game.h"
#include "engine/core/Time.h"
#include "engine/core/Waits.h"
#include "engine/motion/Tweens.h"
#include "engine/templates/Template.h"
#include "foundation/logging/LoggerManager.h"
#include "fx/FloatingText.h"
#include "loot/LootBundle.h"
#include "objects/merge/DrawnObject.h"
#include "objects/merge/MatchObjectDefinition.h"
#include "popups/GuiManager.h"
#include "sound/AudioManager.h"

float Globals::k_minDragonPowerMultiplierToDropT2ProxyChest() {
    return FablecrestAppConfig::LOCKED_CHEST_TIER_CONST() *
           FablecrestAppConfig::LOCKED_CHEST_APPEARANCE_MULTIPLIER();
}

void Globals::GarbageCollect() {
    constexpr int k_scenes = 3;
    double start = Time::Reading();
    ClearIdleTemplates(k_scenes);
    LoggerManager::Logger().Debug("Garbage Collected. Elapsed milliseconds: " +
                                  std::to_string(int((Time::Reading() - start) * 1000)));
}

// ---- Effects that take time. They end early when the scene changes ----

namespace {
void PlaySingleFireworkAt(bool scatterAroundScreen, Vector2 place) {
    if (scatterAroundScreen) {
        Rect area = GuiManager::GetWorldSpaceRectOfScreenByRatio(0.1f, 0.5f, 0.9f, 1);
        place = {Globals::Random(area.x, area.x + area.width), Globals::Random(area.y, area.y + area.height)};
    }
    Globals::CreateFromPrefabAt("FireworksFX", {place, -5});
    AudioManager::Play("SFX_Bundle_RaziAppear_Fireworks");
}
}  // namespace

Task<> Globals::Fireworks(int amount, Vector2 worldPosition) {
    int scene = Game::S().SceneChangedTime;
    PlaySingleFireworkAt(false, worldPosition);
    for (int i = 1; i < amount; ++i) {
        co_await Delay(Random(0.2f, 0.4f));
        if (Game::S().SceneChangedTime != scene) co_return;
        PlaySingleFireworkAt(true, {});
    }
}
void Globals::PlayFireworksAt(int amount, Vector2 worldPosition) {
    Fireworks(amount, worldPosition).Forget();
}
void Globals::PlayFireworks(int amount) {
    Rect screen = GuiManager::GetWorldSpaceRectOfScreenByRatio(0, 0, 1, 1);
    PlayFireworksAt(amount, {GuiManager::GetScreenCenterInWorldSpace().x, screen.y + screen.height});
}

Task<> Globals::ThrowDragonPower(Ref<DrawnObject> owner, int delta) {
    Vector3 place = owner->DrawnObjectPosition();
    int scene = Game::S().SceneChangedTime;
    co_await Delay(owner->AsBeing() ? 4 : 2);
    if (owner) place = owner->DrawnObjectPosition();
    if (Game::InAHomeArea() && Game::S().SceneChangedTime == scene)
        FloatingText::CreateDragonPowerUpAtLocation(place, delta);
}
void Globals::Specific_ThrowDragonPowerFloatingText(Ref<DrawnObject> owner, int delta) {
    if (owner && DrawnObject::S().DragonPowerHeadlineStyle == DragonPowerHeadlineStyleID::OverallDelta &&
        Game::InAHomeArea())
        ThrowDragonPower(owner, delta).Forget();
}

Task<> Globals::DoLater(float seconds, Callback<void()> action, bool abortIfSceneChanges) {
    int scene = Game::S().SceneChangedTime;
    co_await Delay(seconds);
    if (!abortIfSceneChanges || Game::S().SceneChangedTime == scene) action();
}
void Globals::WaitThenDo(float seconds, Callback<void()> action, bool abortIfSceneChanges) {
    DoLater(seconds, std::move(action), abortIfSceneChanges).Forget();
}

void Globals::Convert2IconFly2Target(Ref<DrawnObject> drawn, Ref<DrawnObject> target, float time,
                                     bool instakillOverride) {
    drawn->TrySetToSetToDying(DeathReasonID::ToStorage, instakillOverride);
    Ref<DrawnObject> icon = DrawnObject::CreateIcon_ForInWorld(drawn->Definition->PrefabName);
    if (!icon) return;
    icon->SetRootPosition(drawn->Position2D());
    icon->m_customLootBundle = drawn->m_customLootBundle;
    Vector3 goal = target->DrawnCenter();
    Tweens::Start(icon->m_root, {.kind = TweenKind::MoveTo,
                                 .isLocal = false,
                                 .seconds = time,
                                 .x = goal.x,
                                 .y = goal.y,
                                 .ease = Ease::InOutCubic,
                                 .onComplete = {icon.Get(), [=] { icon->DestroyDrawnObject_UI_Icon(); }}});
}
