#pragma once
#include <string>

#include "engine/core/Component.h"
#include "engine/core/Enum.h"
#include "engine/core/Shared.h"
#include "level/LevelData.h"

ENUM(LevelStateID, NONE, Playing, Complete, Defeat, Resetting)

/// One play of a level, of the camp or of an event map.
class Level : public Object {
public:
    std::string ID;
    LevelData Data;
    LevelStateID m_state = LevelStateID::NONE;
    int MusicStep = 0;                   // 1 once the second piece of music has begun
    List<Ref<Component>> ActivePausers;  // while there is any, nothing on the board moves

    /// Builds the board from the packaged map and makes the level the current one. None, reported, when it
    /// can't be opened.
    static Shared<Level> Load(const std::string& name);
    static List<std::string> GetAdditiveMapResourceNames(const std::string& name);

    bool IsHomeLevel() const { return ID == "Level_Home"; }
};
