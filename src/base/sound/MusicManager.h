#pragma once
#include <vector>

#include "engine/audio/SoundClip.h"
#include "foundation/Singleton.h"
#include "sound/Component_PlayingAudio.h"

/// The music for the player's current place.
struct PlaceMusic {
    enum Place { None, Home, Level, World } place = None;
    int track = 0;          // the level's
    bool isSilent = false;  // a camp in which no dragon is awake
};

/// Plays one piece of music at a time: the camp's, which the player chooses, the level's or the world map's.
class MusicManager : public Singleton<MusicManager> {
public:
    /// The player's volume, by step; the last two are silent.
    static constexpr float MusicMultipleList[] = {1.0f, 0.8f, 0.5f, 0.3f, 0.15f, 0.5f, 0.0f, 0.0f};

    struct Statics {
        int HomeMusicIndex = 0;
        int MusicMultiple = 1;    // the chosen step
        bool InEditMode = false;  // while the chooser is open, uses the step being tried
        int EditMultiple = 0;
        bool IsMusicOn = true;
    };
    static Statics& S() { return Static<Statics>(); }
    /// For the music, and for all other sounds.
    static float GetMusicMultiple();

    /// Requests the music for the player's current area.
    void StartTrack();
    /// Continues a piece that was paused or is fading, or starts one.
    void TryStartOrContinueTrack();
    void RequestTrack(Ptr<SoundClip> track, float volume, bool fadeOutCurrentTrack, float fadeOutTime,
                      float pauseBetweenTracks, bool fadeInNextTrack, float fadeInTime);
    /// Plays the last one requested, without waiting for the current one to fade.
    void BeginNextTrack();
    void StopTrack();
    Ptr<SoundClip> GetCurrentMusicTrack() const { return m_current; }
    Ref<Component_PlayingAudio> AudioPlayer() const { return m_audioPlayer; }
    void MusicToggled(bool isOn);
    void UpdateMute();
    /// The music continues silently, whatever starts, fades or wakes in the meantime.
    void SetHushed(bool isHushed);
    /// Applies a new volume step at once.
    void UpdateHomeVolume() { m_audioPlayer->SetCurrentVolume(GetHomeMusicVolumeFinal(0), true); }
    float GetHomeMusicVolumeFinal(int index) const;
    const std::vector<Ptr<SoundClip>>& HomeTracks() const { return MUSIC_Home; }
    const std::vector<Ptr<SoundClip>>& LevelTracks() const { return MUSIC_Level; }

    static void Event_FadeOutComplete();

    static void Describe(Fields<MusicManager>& fields);

private:
    std::vector<Ptr<SoundClip>> MUSIC_Home, MUSIC_Level, MUSIC_World;
    std::vector<float> VOLUME_Home, VOLUME_Level, VOLUME_World;
    int WorldMusicIndex = 0;      // of this scene's map
    float LEVEL_MUSIC_DELAY = 3;  // seconds of silence before the music of a camp or level
    Ref<Component_PlayingAudio> m_audioPlayer;
    Ptr<SoundClip> m_current;
    bool m_isHushed = false;
    struct {
        Ptr<SoundClip> track;
        float volume = 0.5f, pause = 0;
        bool fadeIn = false;
        float fadeInTime = 1;
    } m_next;
};
