#include "core/game/GameSettings.h"

#include "engine/text/Localization.h"
#include "popups/ToastMgr.h"

void GameSettings::RegisterUISettings(Ref<Object> game, bool (*isInLevel)()) {
    S().ShowOrbInfo.Subscribe({game, [=](bool isOn) {
                                   if (isInLevel())
                                       ToastMgr::Toast(Localization::Get(isOn ? "Script/BubbleListTips1"
                                                                              : "Script/BubbleListTips2"));
                               }});
}
