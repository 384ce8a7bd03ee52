#include "core/game/PlayCalls.h"

#include "core/game/Game.h"
#include "creatures/Monster.h"
#include "level/Level.h"
#include "level/LevelDataManager.h"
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
                        .PreparePopup = &PreparePopup,
                        .MusicHere = &MusicHere};
}
