#include "loot/eggbank/JeweledEggs.h"

#include "board/camera/CameraManager.h"
#include "core/game/Game.h"
#include "core/objects/Globals.h"
#include "fx/Flasher.h"
#include "fx/motion/Tween.h"
#include "level/Level.h"
#include "loot/Currencies.h"
#include "loot/PickUps.h"
#include "loot/eggbank/Component_NGUI_EggBankButton.h"
#include "loot/eggbank/Modal_EggBank.h"
#include "objects/behaviours/CustomCalls.h"
#include "objects/merge/DrawnObject.h"
#include "objects/merge/MatchObjectDefinition.h"
#include "reports/ZoAnalyticsHelper.h"
#include "sound/AudioManager.h"
#include "ui/InLevel_UIEventHandler.h"
#include "worldmap/tips/ZoCinematicController.h"

namespace {
using Bank = ZoEggBankManager;

Ref<Component_NGUI_EggBankButton> Button() {
    return InLevel_UIEventHandler::Exists() ? InLevel_UIEventHandler::Instance()->Egg_Bank : nullptr;
}

Ref<Node> Target() {
    return Button() ? Button()->Target() : nullptr;
}
void Burst(const char* effect) {
    if (Ref<Node> target = Target()) Globals::CreateUIParticles(effect, target);
}

/// Without a target to fly to, it arrives at once.
bool Fly(const Ref<DrawnObject>& egg, Ref<Node> target, const Callback<void()>& onArrival) {
    if (!egg->TryFlyToUIAtScreenLocation(target, onArrival)) return false;
    if (!target) onArrival();
    return true;
}

/// The egg is still worth some coins.
void BounceOff(const Ref<DrawnObject>& egg, Vector2 place) {
    Ref<Node> target = Target();
    if (target) Button()->ShowFullStatus();
    Burst("EggBankHudBounceFX");
    AudioManager::Play("JeweledEggBounce");
    int value = egg->Definition->GetSellValue(Game::InAnEventArea());
    Fly(egg, target ? Button()->BounceOff() : nullptr,
        {egg, [=] {
             if (egg->TrySetToSetToDying(DeathReasonID::ReachedTarget, true))
                 CreditOrPutDown(CurrencyID::Emblems, value, place);
         }});
}

/// It only changes hands now: until here it is saved with the board. The coins appear where it was.
void Arrive(const Ref<DrawnObject>& egg, Vector2 place) {
    if (Bank::IsFull()) return BounceOff(egg, place);
    if (!egg->TrySetToSetToDying(DeathReasonID::ReachedTarget, true)) return;
    Bank::AddEgg(true);
    if (Ref<DrawnObject> coins = DrawnObject::CreateAtPointAndSwoopToFreeCell(
            Globals::CoinFlip() ? "Magic_Coin_5_Root" : "Magic_Coin_4_Root", place,
            CreateReason::JeweledEggTapped))
        coins->AttachParticles("ParticleRoot_ShopBuyImpact", -0.5f);
    Burst("JeweledEggHudHitFX");
    Tween::ShakeCamera_VerticalImpact();
    AudioManager::Play(Bank::IsFull() ? "JeweledEggCollectedFinal" : "JeweledEggCollected");
    constexpr float k_momentToSeeIt = 0.5f;
    if (Bank::IsFull()) Globals::WaitThenDo(k_momentToSeeIt, &Modal_EggBank::Open, true);
}

bool TapJeweledEgg(Ref<DrawnObject> egg, CallDetails) {
    Vector2 place = egg->Position2D();
    egg->Deselect();
    ZoAnalyticsHelper::SendEggBankEvent("collect", Game::S().CurrentLevel->ID, egg->Definition, egg->Guid());
    if (!Fly(egg, Target(), {egg, [=] { Arrive(egg, place); }})) return false;
    Flasher::FlashWhite(egg);
    return true;
}

/// Its contents come out like those of any other chest.
bool TapMysteryEgg(Ref<DrawnObject> egg, CallDetails) {
    Tween::ShakeCamera_VerticalImpact();
    AudioManager::PlayAt("SFX_LevelComplete_5", egg->GetNode());
    if (Ref<CameraManager> camera = CameraManager::Instance()) camera->CenterOn(egg);
    if (ZoCinematicController::Exists() &&
        ZoCinematicController::Instance()->TryStartCinematic({.zoom = 2.5f}))
        ZoCinematicController::Instance()->EndCinematic(1.5f);
    auto celebrate = [] {
        Globals::PlayFireworks(2);
        Tween::ShakeCamera_VerticalImpact();
    };
    Globals::WaitThenDo(1, celebrate, true);
    return true;
}
}  // namespace

void RegisterJeweledEggs() {
    CustomCalls::Register("CustomCall_JeweledEggTapped", &TapJeweledEgg);
    CustomCalls::Register("CustomCall_MysteryEggTapped", &TapMysteryEgg);
}
