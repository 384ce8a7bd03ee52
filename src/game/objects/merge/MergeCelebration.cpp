#include "objects/merge/MergeCelebration.h"

#include "board/camera/CameraManager.h"
#include "board/input/InputManager.h"
#include "core/game/Game.h"
#include "core/objects/Globals.h"
#include "engine/core/Waits.h"
#include "fx/FloatingText.h"
#include "level/Level.h"
#include "loot/LootBundle.h"
#include "objects/merge/DrawnObject.h"
#include "objects/merge/MatchObjectDefinition.h"
#include "popups/PopupManager.h"
#include "text/ScriptLocalization.h"
#include "ui/InLevel_UIEventHandler.h"
#include "ui/notices/Announcements.h"
#include "worldmap/tips/TomeTip.h"
#include "worldmap/tips/ZoCinematicController.h"

namespace Texts = ScriptLocalization::Script;

namespace {
bool IsPlaying() {
    const Shared<Level>& level = Game::S().CurrentLevel;
    return level && level->m_state == LevelStateID::Playing;
}

Task<> Celebrate(Ref<DrawnObject> object, std::string text, float zoom) {
    if (!CanFilmBegin()) co_await Until({object, &CanFilmBegin});
    if (!IsPlaying()) co_return;
    if (Ref<CameraManager> camera = CameraManager::Instance()) camera->SetFollowTarget(object, true);
    if (ZoCinematicController::Exists() &&
        ZoCinematicController::Instance()->TryStartCinematic({.zoom = zoom}))
        ZoCinematicController::Instance()->EndCinematic(1.5f);
    auto announce = [=] { InLevel_UIEventHandler::ShowVictoryAnimation(text); };
    Globals::WaitThenDo(2.5f, {InLevel_UIEventHandler::Instance(), announce}, true);
    auto cheer = [=] { FloatingText::CreateCelebrationText(object->DrawnCenter()); };
    for (float seconds : {5.f, 6.5f, 8.f}) Globals::WaitThenDo(seconds, {object, cheer}, true);
    auto shine = [=] { object->AttachParticles("ParticleRoot_ShopBuyImpact", 1.5f); };
    Globals::WaitThenDo(8, {object, shine}, true);
}
}  // namespace

bool CanFilmBegin() {
    return !InputManager::MainActionDown() && !Game::IsModalShowingInLevel() && !PopupManager::First();
}

Task<> CelebrateFirstDragonInLevel(Ref<DrawnObject> dragon) {
    constexpr float k_zoom = 3, k_closeUp = 1;
    Ref<ZoCinematicController> film = ZoCinematicController::Instance();
    if (!film) co_return;
    auto isFree = [] { return !Announcements::IsSomethingShown() && CanFilmBegin(); };
    auto isPlaying = [=] { return dragon && IsPlaying(); };
    co_await Delay(0.5, film->GetDestroyToken());  // it flies up from the nest
    co_await Until({film, isFree});
    if (!isPlaying()) co_return;  // the player may have won or left
    film->TryStartCinematic({.place = dragon->Position2D(),
                             .zoom = k_zoom,
                             .onArrival = {film, [=] { film->EndCinematic(k_closeUp); }}});
    co_await Until({film, [=] { return !film->IsInCinematic(); }});
    if (!isPlaying()) co_return;
    InLevel_UIEventHandler::ShowVictoryAnimation(Texts::MadeFirstDragon());
    co_await Until({film, isFree});
    if (isPlaying()) TomeTip::ShowGameTip(GameTipTypeID::Tip_DragonStays);
}

void CelebrateMerge(Ref<DrawnObject> output, bool hasWonder) {
    // A won level has its own celebration.
    if (!InLevel_UIEventHandler::Exists() || !IsPlaying()) return;
    // If the board was full, it is in a bubble.
    const Shared<LootBundle>& inside = output->m_customLootBundle;
    if (hasWonder || output->HasCategory(CategoryID::Wonders) ||
        (inside && inside->CheckContentsFor_Category(CategoryID::Wonders)))
        return Celebrate(output, Texts::MadeWonder(), 3.5f).Forget();
    Ptr<MatchObjectDefinition> nest = inside ? inside->CheckContentsFor_Tier2Nest_AndGetDef() : nullptr;
    if (nest) output->SetLabel(nest->m_locKey_Name);
    if (nest || (output->HasCategory(CategoryID::Nests) && output->Definition->ItemLevel == 6))
        Celebrate(output, Texts::MadeT2Nest(), 2).Forget();
}
