#pragma once
#include <string_view>

#include "engine/audio/SoundClip.h"
#include "engine/core/Enum.h"
#include "engine/core/Map.h"
#include "engine/templates/Template.h"
#include "foundation/Singleton.h"

class Component_PlayingAudio;

/// How a clip is taken out of a bundle.
ENUM(BundlePlayTypeID, Sequential, Random, BasedOnItemLevel)

/// The sounds of the game by name. At most 15 sound at once, and none starts twice in a frame, so that a
/// chain of merges doesn't roar. Without a manager in the scene nothing is heard.
class AudioManager : public Singleton<AudioManager> {
public:
    static constexpr int k_maxPlaying = 15;

    struct Statics {
        bool IsSoundOn = true;  // the player's switch
        int PlayingAudioCnt = 0;
        int LoopId = 1;  // the last one given
        int Frame = -1;
        List<Ptr<SoundClip>> InFrame;    // started in that frame
        Map<Ptr<ClipBundle>, int> Next;  // clip of bundles played in sequence
        Map<int, Ref<Component_PlayingAudio>> Loops;
    };
    static Statics& S() { return Static<Statics>(); }

    static void Play(Ptr<SoundClip> clip, float percentOfBaselineVolume = 1) {
        PlayAt(clip, {}, percentOfBaselineVolume);
    }
    static void Play(std::string_view clip, float percentOfBaselineVolume = 1) {
        Play(AudioLibrary::FindClip(clip), percentOfBaselineVolume);
    }
    static void Play(std::string_view bundle, BundlePlayTypeID type, int itemLevel = 1);
    /// Ends with the node.
    static void PlayAt(Ptr<SoundClip> clip, Ref<Node> sourceObject, float percentOfBaselineVolume = 1);
    /// Answers an id for `StopLoop`, which the end of the node spares; -1 when the sound is off.
    static int LoopAt(Ptr<SoundClip> clip, Ref<Node> sourceObject);
    static void StopLoop(int id);
    static void AudioStopped(Component_PlayingAudio& audio);
    static void PlayDialogClosedSound();
    static void PlayPageFlip() { Play("SFX_Bundle_PageFlipSound", BundlePlayTypeID::Random); }

    static Ptr<SoundClip> GetClip(Ptr<ClipBundle> bundle, BundlePlayTypeID type, int itemLevel = 1);
    static void ResetSequentialPlayIndicesForAllBundles() { S().Next.Clear(); }

    static void Describe(Fields<AudioManager>& fields);

private:
    static Ref<Component_PlayingAudio> NewPlayer(Ref<Node> parent);
    Ptr<Template> m_player;
};
