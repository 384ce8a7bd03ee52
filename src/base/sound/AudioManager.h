#pragma once
#include <optional>
#include <string_view>

#include "engine/audio/SoundClip.h"
#include "engine/core/Enum.h"
#include "engine/core/Map.h"
#include "foundation/Singleton.h"

class Component_PlayingAudio;
enum class CurrencyID : int;

/// How a clip is taken out of a bundle.
ENUM(BundlePlayTypeID, Sequential, Random, BasedOnItemLevel)

/// The sounds of the game; those of the board are heard from where they are. Tables and code name a clip, or
/// a bundle with "Bundle" in its name, of which any clip is then played. At most 15 sound at once, and none
/// starts twice in a frame, so that a chain of merges doesn't roar. Without a manager in the scene nothing is
/// heard.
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

    static void Play(std::string_view sound, float percentOfBaselineVolume = 1) {
        PlayAt(sound, {}, percentOfBaselineVolume);
    }
    static void Play(Ptr<SoundClip> clip, float percentOfBaselineVolume = 1) {
        PlayAt(clip, {}, percentOfBaselineVolume);
    }
    /// Heard to its end at the place where the node is now. What is hidden makes no sound.
    static void PlayAt(std::string_view sound, Ref<Node> sourceObject, float percentOfBaselineVolume = 1);
    static void PlayAt(Ptr<SoundClip> clip, Ref<Node> sourceObject, float percentOfBaselineVolume = 1);
    /// Sounds until it is stopped or the node is gone. Answers an id for `StopLoop`; -1 when
    /// nothing is heard.
    static int LoopAt(std::string_view sound, Ref<Node> sourceObject);
    static void StopLoop(int id);
    static void PlayDialogClosedSound();

    /// None, reported, for a name that no clip or bundle has.
    static Ptr<SoundClip> GetClip(std::string_view sound, BundlePlayTypeID type = BundlePlayTypeID::Random,
                                  std::optional<int> itemLevel = {});
    static void ResetSequentialPlayIndicesForAllBundles() { S().Next.Clear(); }
    /// What is heard when a currency reaches its counter; none for those without one.
    static Ptr<SoundClip> CurrencyHitUI_SFX(CurrencyID currency);

private:
    friend class Component_PlayingAudio;
    static Ref<Component_PlayingAudio> NewPlayer(Ref<Node> sourceObject, bool loops);
    static void AudioStopped(const Component_PlayingAudio& audio);
};
