#pragma once
#include <string>
#include <vector>

#include "engine/core/Ref.h"
#include "engine/platform/MainLoop.h"
#include "engine/script/PlayScript.h"

class DrawnObject;

/// The real game with a few cells of land, where nothing happens by chance. One thing there is watched, "it":
/// in scripts this is a place.
class SmallBoard {
public:
    /// Takes the camp, or a level.
    explicit SmallBoard(std::string levelId);
    ~SmallBoard();

    /// Starts the game like a player who goes there, with the data on disk.
    void Begin();
    /// The player has seen its film, and named it.
    void MeetFirstDragon();
    /// As if the player had just arrived at an empty board with a full purse.
    void Clear();

    /// From now on "it" is the newest thing of that kind, or what it grows into, unless it was there before.
    void Watch(const std::string& kind);
    static Ref<DrawnObject> It();

    /// Lines of a script, separated by ";", which are played from the next frame on.
    struct Play {
        Shared<PlayScript> script;
        Task<> task;
        bool IsDone() const { return task.IsDone(); }
        std::string Failure() const;  // empty if everything could be done
    };
    static Play Start(std::string lines);
    /// Returns what could not be done.
    std::string PlayToEnd(const std::string& lines);

    void Frame();
    void Wait(float seconds, int framesASecond = 60);
    /// The player closes all windows, and watches for a while.
    void Rest();

    // ---- What else can happen at any moment ----
    /// The player goes there again.
    void ComeAgain();
    /// The player presses the back key, and goes there again.
    void GoBack();
    /// The player wins the level, and goes there again.
    void Win();
    /// The player ends the game and starts it again.
    void Reopen();
    /// The power is cut just after a save.
    void ReopenAfterPowerCut();

    int frame = 0;           // counted by `Frame`
    std::vector<int> turns;  // the frames in which "it" began to look different, or changed

    /// Everything that the player has. Three alike count as much as the thing that they merge into, and a
    /// coin on the land as much as one in the purse.
    static std::string Belongings();
    /// Records what looks wrong now, and whether "it" can still be tapped.
    void CheckLooks();
    /// Records the differences at the next visit.
    void CheckNextVisit();
    /// Returns the faults of all frames since the last call.
    std::string TakeFaults();

private:
    void BeginAnew(const std::string& otherData);
    void Note(const std::string& fault);
    static std::string Describe();

    std::string m_levelId, m_faults, m_errors, m_look;
    int m_sink;
    Shared<MainLoop> m_loop;
};
