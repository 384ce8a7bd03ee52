#include "creatures/Monster.h"

#include "save/engine/ZoSaveLoad.h"
#include "save/records/ProgressRecords.h"

bool Monster::AllMonstersAlseep() {
    return S().ActiveMonsters.IsEmpty() && Here().TotalDragonPower > 0;
}
int Monster::TryGetCampTotalStars() {
    return ZoSaveLoad::LoadHomeStats().m_starsEarned;
}
