#include "core/game/GameSettings.h"

#include "core/game/Game.h"
#include "engine/text/Localization.h"
#include "popups/ToastMgr.h"

void GameSettings::RegisterUISettings(Ref<Object> game) {
    S().ShowOrbInfo.Subscribe({game, [](bool isOn) {
                                   if (Game::InLevelOrHome())
                                       ToastMgr::Toast(Localization::Get(isOn ? "Script/BubbleListTips1"
                                                                              : "Script/BubbleListTips2"));
                               }});
}
