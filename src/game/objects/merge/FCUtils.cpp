#include "objects/merge/FCUtils.h"

#include "core/game/Game.h"
#include "level/Level.h"
#include "reports/ZoAnalyticsHelper.h"

void FCUtils::ReportChest(const char* type, Ref<DrawnObject> object) {
    if (IsGemLockedChest(object))
        ZoAnalyticsHelper::SendChestEvent(type, Game::S().CurrentLevel->ID, object->Definition,
                                          object->Guid());
}
