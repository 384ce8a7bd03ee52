#pragma once
#include <memory>
#include <string>

#include "engine/core/Component.h"
#include "engine/core/Enum.h"
#include "engine/core/Shared.h"
#include "engine/core/Static.h"
#include "level/LevelData.h"

struct SaveData_Level;

/// What the player did in this play of the level.
struct LevelStats {
    int mergeCount = 0, comboCount = 0, movesCount = 0;
    int noOfTilesHealedByHearts = 0;
};

ENUM(LevelStateID, NONE, Playing, Complete, Defeat, Resetting)

/// One play of a level, of the camp or of an event map.
class Level : public Object {
public:
    std::string ID;
    LevelData Data;
    LevelStateID m_state = LevelStateID::NONE;
    bool LoadComplete = false;  // its board stands
    int Points = 0;
    uint64_t TotalPoints = 0;  // all that was ever gained
    LevelStats Stats;
    int MusicStep = 0;                   // 1 once the second piece of music has begun
    List<Ref<Component>> ActivePausers;  // while there is any, nothing on the board moves

    /// Builds the board from the packaged map and makes the level the current one. None, reported, when it
    /// can't be opened.
    static Shared<Level> Load(const std::string& name);
    static List<std::string> GetAdditiveMapResourceNames(const std::string& name);
    /// Each frame while it is played.
    void Update();

    // ---- Its save (Level_Saving.cpp) ----
    /// Whether the player left it in the middle; the camp is always in the middle.
    static bool LevelSaveFileExists(const std::string& id);
    /// None for a level that was never saved, or whose save can't be read. Throws for such a camp: it must
    /// not begin anew.
    static std::shared_ptr<const SaveData_Level> LoadSaveFileWithID(const std::string& id);
    /// Whether it was saved on the map that the game has now.
    static bool IsSaveFileMapVersionCurrent(const std::string& id);
    static void DeleteSaveFileAndBackup(const std::string& id);
    SaveData_Level GetSaveDataObject() const;

    /// What the player does still counts for goals.
    bool AllowGoalProgress() const {
        return m_state == LevelStateID::Playing || m_state == LevelStateID::Complete;
    }
    std::string GoalProgressInfo() const { return "State:" + EnumText(m_state); }
    /// Negative ones are taken away, down to 0.
    void UpdatePointsCount(int points);
    /// Of all levels; none are earned yet.
    static int TotalStarsEarned() { return 0; }
    bool IsHomeLevel() const;

    struct Statics {
        float autoSaveInterval = 60;  // seconds
    };
    static Statics& S() { return Static<Statics>(); }

private:
    /// What an unfinished visit left is taken up again, a finished one is thrown away.
    void LoadSaveFileIntoMemoryIfExists();
    void RestoreGoals();
    void InitWithSaveFileData();

    float m_secondsSinceSave = 0;
};
