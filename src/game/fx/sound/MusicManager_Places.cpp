// Which piece is heard where.
#include "core/app/Faults.h"
#include "core/game/Game.h"
#include "creatures/Monster.h"
#include "level/Level.h"
#include "sound/MusicManager.h"

namespace {
/// The first one in place of one that isn't there.
size_t Known(int index, const std::vector<Ptr<SoundClip>>& tracks) {
    return size_t(index) < tracks.size() ? size_t(index) : 0;
}
}  // namespace

void MusicManager::StartTrack() {
    bool isVisiting = Game::S().GameState == GameStateID::InFriendCamp;
    if ((Game::InAHomeArea() || isVisiting) && !MUSIC_Home.empty()) {
        size_t index = Known(S().HomeMusicIndex, MUSIC_Home);
        bool isAsleep = !isVisiting && Monster::S().ActiveMonsters.IsEmpty();
        float volume = isAsleep ? 0 : GetHomeMusicVolumeFinal(int(index));
        RequestTrack(MUSIC_Home[index], volume, true, 1, LEVEL_MUSIC_DELAY, false, 1);
    } else if (Game::InAwayLevel() && !MUSIC_Level.empty()) {
        const Level& level = *Game::S().CurrentLevel;
        size_t index = Known(level.MusicStep < 1 ? level.Data.MusicTrackIndex : level.Data.MusicTrackIndex2,
                             MUSIC_Level);
        RequestTrack(MUSIC_Level.at(index), VOLUME_Level.at(index) * GetMusicMultiple(), true, 1,
                     LEVEL_MUSIC_DELAY, false, 1);
    } else if (Game::InWorld() && !MUSIC_World.empty()) {
        size_t index = Known(WorldMusicIndex, MUSIC_World);
        RequestTrack(MUSIC_World.at(index), VOLUME_World.at(index) * GetMusicMultiple(), true, 1, 0, true, 3);
    } else {
        ReportFault("Trying to start a music track from an unhandled scene in MusicManager.");
    }
}
