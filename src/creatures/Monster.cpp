#include "creatures/Monster.h"

#include "save/engine/ZoSaveLoad.h"
#include "save/records/ProgressRecords.h"

int Monster::TryGetCampTotalStars() {
    return ZoSaveLoad::LoadHomeStats().m_starsEarned;
}
