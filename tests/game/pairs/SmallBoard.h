#pragma once
#include <string>
#include <vector>

#include "engine/core/Ref.h"
#include "engine/platform/MainLoop.h"
#include "engine/script/PlayScript.h"

class DrawnObject;

/// The real game with a few cells of land, where nothing happens by chance. One thing there is watched, "it":
/// in scripts it is a place.
class SmallBoard {
public:
    /// The camp, or a level.
    explicit SmallBoard(std::string levelId);
    ~SmallBoard();

    /// Starts the game as a player does who goes there, with what is on disk.
    void Begin();
    /// He has seen its film, and named it.
    void MeetFirstDragon();
    /// As if he had just come to a bare board with a full purse.
    void Clear();

    /// From now on "it" is the newest thing of that kind, or what it grows into, unless it was there before.
    void Watch(const std::string& kind);
    static Ref<DrawnObject> It();

    /// Lines of a script, parted by ";", which are played from the next frame on.
    struct Play {
        Shared<PlayScript> script;
        Task<> task;
        bool IsDone() const { return task.IsDone(); }
        std::string Failure() const;  // empty when all could be done
    };
    static Play Start(std::string lines);
    /// Answers what could not be done.
    std::string PlayToEnd(const std::string& lines);

    void Frame();
    void Wait(float seconds, int framesASecond = 60);
    /// The player closes what is open, and looks on for a while.
    void Rest();

    // ---- What else can happen at any moment ----
    /// He goes there once more.
    void ComeAgain();
    /// He presses the back key, and goes there once more.
    void GoBack();
    /// He wins the level, and goes there once more.
    void Win();
    /// He ends the game and begins it again.
    void Reopen();
    /// It was just saved when the power is cut.
    void ReopenAfterPowerCut();

    int frame = 0;           // counted by `Frame`
    std::vector<int> turns;  // the frames in which "it" began to look or to be otherwise

    /// All that he has. Three alike count as much as what they merge into, and a coin on the land as much as
    /// one in the purse.
    static std::string Belongings();
    /// Notes what looks odd now, and whether "it" can still be tapped.
    void CheckLooks();
    /// Notes what is different then.
    void CheckNextVisit();
    /// What was wrong in any frame since this was asked last.
    std::string TakeFaults();

private:
    void BeginAnew(const std::string& otherData);
    void Note(const std::string& fault);
    static std::string Describe();

    std::string m_levelId, m_faults, m_errors, m_look;
    int m_sink;
    Shared<MainLoop> m_loop;
};
