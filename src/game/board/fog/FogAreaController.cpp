#include "board/fog/FogAreaController.h"

#include "board/fog/Component_FogArea.h"
#include "core/game/GameSettings.h"

void FogAreaController::SetFogAreaVisible(bool isVisible) {
    for (const Ref<Component_FogArea>& area : _fogAreas)
        if (isVisible || !area->IsClearing()) area->SetFogVisible(isVisible);
    uint8_t& hidden = GameSettings::S().LevelUIDisabled;
    hidden = uint8_t(isVisible ? hidden & ~1 : hidden | 1);
}
