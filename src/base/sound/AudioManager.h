#pragma once
#include <optional>
#include <string_view>

#include "engine/audio/SoundClip.h"
#include "engine/core/Enum.h"
#include "engine/core/Map.h"
#include "foundation/Singleton.h"

class Component_PlayingAudio;
enum class CurrencyID : int;

/// How to choose a clip from a bundle.
ENUM(BundlePlayTypeID, Sequential, Random, BasedOnItemLevel)

/// The sounds of the game; those on the board are heard from their place. Tables and code name a clip, or a
/// bundle with "Bundle" in its name, from which any clip is played. At most 15 play at once, and none starts
/// twice in a frame, so that a chain of merges isn't deafening. Silent if the scene has no manager.
class AudioManager : public Singleton<AudioManager> {
public:
    static constexpr int k_maxPlaying = 15;

    struct Statics {
        bool IsSoundOn = true;  // the player's switch
        int PlayingAudioCnt = 0;
        int LoopId = 1;  // the last id used
        int Frame = -1;
        List<Ptr<SoundClip>> InFrame;    // started in that frame
        Map<Ptr<ClipBundle>, int> Next;  // the next clip for bundles played in sequence
        Map<int, Ref<Component_PlayingAudio>> Loops;
    };
    static Statics& S() { return Static<Statics>(); }

    static void Play(std::string_view sound, float percentOfBaselineVolume = 1) {
        PlayAt(sound, {}, percentOfBaselineVolume);
    }
    static void Play(Ptr<SoundClip> clip, float percentOfBaselineVolume = 1) {
        PlayAt(clip, {}, percentOfBaselineVolume);
    }
    /// Plays it to the end at the node's current place. Hidden nodes make no sound.
    static void PlayAt(std::string_view sound, Ref<Node> sourceObject, float percentOfBaselineVolume = 1);
    static void PlayAt(Ptr<SoundClip> clip, Ref<Node> sourceObject, float percentOfBaselineVolume = 1);
    /// Plays until it is stopped or the node is gone. Returns an id for `StopLoop`; -1 if nothing is played.
    static int LoopAt(std::string_view sound, Ref<Node> sourceObject);
    static void StopLoop(int id);
    static void PlayDialogClosedSound();

    /// None (reported) if no clip or bundle has that name.
    static Ptr<SoundClip> GetClip(std::string_view sound, BundlePlayTypeID type = BundlePlayTypeID::Random,
                                  std::optional<int> itemLevel = {});
    static void ResetSequentialPlayIndicesForAllBundles() { S().Next.Clear(); }
    /// The sound of a currency reaching its counter; none if it has no sound.
    static Ptr<SoundClip> CurrencyHitUI_SFX(CurrencyID currency);

private:
    friend class Component_PlayingAudio;
    static Ref<Component_PlayingAudio> NewPlayer(Ref<Node> sourceObject, bool loops);
    static void AudioStopped(const Component_PlayingAudio& audio);
};
