#include "login/ChannelHelper.h"

#include "core/game/Game.h"
#include "objects/merge/DrawnObject.h"
#include "save/engine/ZoSaveLoad.h"
#include "save/records/ProgressRecords.h"

int ChannelHelper::GetCurrentDragonPowers() const {
    return Game::InAHomeArea() ? DrawnObject::Here().TotalDragonPower
                               : ZoSaveLoad::LoadHomeStats().m_dragonPower;
}
