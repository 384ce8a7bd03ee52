#include "core/game/PlayCalls.h"

#include "board/input/InputManager.h"
#include "core/game/Game.h"
#include "creatures/Monster.h"
#include "level/Level.h"
#include "level/LevelDataManager.h"
#include "objects/merge/MasterObjectMover.h"
#include "popups/ModalDialogDefinition.h"
#include "reports/ZoAnalyticsHelper.h"
#include "save/engine/ZoSaveLoad.h"
#include "save/support/Logger.h"
#include "sound/MusicManager.h"
#include "ui/Component_NGUI_CloseWithExternalTap.h"
#include "ui/Component_NGUI_IsModal.h"
#include "ui/InLevel_UIEventHandler.h"

namespace {
void PreparePopup(const Ref<Node>& view, const ModalDialogDefinition& definition) {
    Logger::LogBread("popup: " + definition.PrefabName);
    auto tap = view->GetComponent<Component_NGUI_CloseWithExternalTap>();
    if (definition.CloseWithExternalTap && !tap) view->AddComponent<Component_NGUI_CloseWithExternalTap>();
    if (!definition.CloseWithExternalTap && tap) Destroy(Ref<Component>(tap));
    if (!view->GetComponent<Component_NGUI_IsModal>()) view->AddComponent<Component_NGUI_IsModal>();
}

PlaceMusic MusicHere() {
    bool isVisiting = Game::S().GameState == GameStateID::InFriendCamp;
    if (Game::InAHomeArea() || isVisiting)
        return {.place = PlaceMusic::Home, .isSilent = !isVisiting && Monster::S().ActiveMonsters.IsEmpty()};
    if (Game::InAwayLevel()) {
        const Level& level = *Game::S().CurrentLevel;
        return {.place = PlaceMusic::Level,
                .track = level.MusicStep < 1 ? level.Data.MusicTrackIndex : level.Data.MusicTrackIndex2};
    }
    return {.place = Game::InWorld() ? PlaceMusic::World : PlaceMusic::None};
}

/// Still true in the frame of the release, because the board hears of it after the popups have had their
/// turn. A drag whose end it missed doesn't count.
bool IsDragging() {
    bool isHeld = InputManager::MainActionDown() || InputManager::InputJustReleased(KeyInputID::MainAction);
    return isHeld && MasterObjectMover::Instance().IsDraggingObject();
}
}  // namespace

void AnswerPlayCalls() {
    PlayCalls::Get() = {.State = +[]() -> PlayState& { return Game::S(); },
                        .SaveCurrentSceneAndPlayerData = &Game::SaveCurrentSceneAndPlayerData,
                        .SavePlayerData = &ZoSaveLoad::SavePlayerData,
                        .ReloadFromSave = &Game::ReloadFromSave,
                        .TotalStarsEarned = &LevelDataManager::TotalStarsEarned,
                        .CloudSave = &ZoSaveLoad::CloudSave,
                        .SendSaveEvent = &ZoAnalyticsHelper::SendSaveEvent,
                        .IsSettled = &Game::IsSettled,
                        .IsBannerShown = &InLevel_UIEventHandler::IsBannerShown,
                        .IsDragging = &IsDragging,
                        .PreparePopup = &PreparePopup,
                        .MusicHere = &MusicHere};
}
