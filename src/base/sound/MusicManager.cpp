#include "sound/MusicManager.h"

#include <algorithm>

#include "core/app/Faults.h"
#include "core/game/PlayCalls.h"

namespace {
/// The first track if this one doesn't exist.
size_t Known(int index, const std::vector<Ptr<SoundClip>>& tracks) {
    return size_t(index) < tracks.size() ? size_t(index) : 0;
}
}  // namespace

void MusicManager::Describe(Fields<MusicManager>& fields) {
    using T = MusicManager;
    fields.Add<&T::MUSIC_Home>().Add<&T::MUSIC_Level>().Add<&T::MUSIC_World>();
    fields.Add<&T::VOLUME_Home>().Add<&T::VOLUME_Level>().Add<&T::VOLUME_World>();
    fields.Add<&T::WorldMusicIndex>().Add<&T::LEVEL_MUSIC_DELAY>().Require("audioPlayer", &T::m_audioPlayer);
}

float MusicManager::GetMusicMultiple() {
    int step = S().InEditMode ? S().EditMultiple : S().MusicMultiple;
    return MusicMultipleList[std::clamp(step, 0, int(std::size(MusicMultipleList)) - 1)];
}

float MusicManager::GetHomeMusicVolumeFinal(int index) const {
    return size_t(index) < VOLUME_Home.size() ? VOLUME_Home[size_t(index)] * GetMusicMultiple() : 0;
}

void MusicManager::StartTrack() {
    const PlaceMusic here = PlayCalls::Get().MusicHere();
    if (here.place == PlaceMusic::Home && !MUSIC_Home.empty()) {
        size_t index = Known(S().HomeMusicIndex, MUSIC_Home);
        float volume = here.isSilent ? 0 : GetHomeMusicVolumeFinal(int(index));
        RequestTrack(MUSIC_Home[index], volume, true, 1, LEVEL_MUSIC_DELAY, false, 1);
    } else if (here.place == PlaceMusic::Level && !MUSIC_Level.empty()) {
        size_t index = Known(here.track, MUSIC_Level);
        RequestTrack(MUSIC_Level.at(index), VOLUME_Level.at(index) * GetMusicMultiple(), true, 1,
                     LEVEL_MUSIC_DELAY, false, 1);
    } else if (here.place == PlaceMusic::World && !MUSIC_World.empty()) {
        size_t index = Known(WorldMusicIndex, MUSIC_World);
        RequestTrack(MUSIC_World.at(index), VOLUME_World.at(index) * GetMusicMultiple(), true, 1, 0, true, 3);
    } else {
        ReportFault("Trying to start a music track from an unhandled scene in MusicManager.");
    }
}

void MusicManager::RequestTrack(Ptr<SoundClip> track, float volume, bool fadeOutCurrentTrack,
                                float fadeOutTime, float pauseBetweenTracks, bool fadeInNextTrack,
                                float fadeInTime) {
    if (!track || track == m_current) return;
    m_next = {track, volume, pauseBetweenTracks, fadeInNextTrack, fadeInTime};
    if (fadeOutCurrentTrack && m_current) {
        m_audioPlayer->FadeOut(fadeOutTime);  // the next one starts when this ends
        return;
    }
    if (m_current) m_audioPlayer->Source()->Stop();
    BeginNextTrack();
}

void MusicManager::Event_FadeOutComplete() {
    if (Exists() && Instance()->m_next.track) Instance()->BeginNextTrack();
}

void MusicManager::BeginNextTrack() {
    auto next = std::exchange(m_next, {});
    m_current = next.track;
    if (!next.track)
        return ReportFault(
            "BeginNextTrack() in MusicManager cannot play next track because m_nextTrack is null.");
    m_audioPlayer->InitMusic(next.track, next.volume, next.pause, next.fadeIn, next.fadeInTime);
    UpdateMute();
}

void MusicManager::StopTrack() {
    m_audioPlayer->FadeOut(1);
    m_current = nullptr;
}

void MusicManager::TryStartOrContinueTrack() {
    switch (m_audioPlayer->State()) {
        case AudioStateID::Paused: m_audioPlayer->UnPause(true); break;
        case AudioStateID::NotStarted: StartTrack(); break;
        case AudioStateID::FadingOut: m_audioPlayer->FadeIn(1, false); break;
        case AudioStateID::PlayingNormally:
            if (m_audioPlayer->Source()->Volume() < m_audioPlayer->Baseline())
                m_audioPlayer->FadeIn(1, false);
            break;
        default: break;
    }
}

void MusicManager::MusicToggled(bool isOn) {
    S().IsMusicOn = isOn;
    UpdateMute();
}

void MusicManager::UpdateMute() {
    m_audioPlayer->Source()->SetMuted(!S().IsMusicOn || m_isHushed);
}
void MusicManager::SetHushed(bool isHushed) {
    m_isHushed = isHushed;
    UpdateMute();
}
