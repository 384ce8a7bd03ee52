#include "sound/AudioManager.h"

#include <algorithm>

#include "core/app/Faults.h"
#include "data/CurrencyID.h"
#include "engine/core/Time.h"
#include "engine/drawing/Camera.h"
#include "engine/templates/Template.h"
#include "foundation/GlobalHelpers.h"
#include "sound/Component_PlayingAudio.h"

namespace {
bool IsHidden(const Ref<Node>& sourceObject) {
    return sourceObject && !sourceObject->IsActiveInTree();
}
}  // namespace

Ref<Component_PlayingAudio> AudioManager::NewPlayer(Ref<Node> sourceObject, bool loops) {
    // Sounds that play once outlive their object, as many are played when it disappears.
    Ref<Node> parent = loops && sourceObject ? sourceObject : Instance()->GetNode();
    auto player = FindTemplate("AudioPlayer3D")->Create(parent)->GetComponent<Component_PlayingAudio>();
    if (!sourceObject) return player;
    player->GetNode()->SetPosition(sourceObject->Position());
    // The interface counts as being in the middle.
    Ref<Camera> camera = Camera::Main();
    player->Source()->SetInWorld(camera && camera->Sees(sourceObject->Layer()));
    return player;
}

void AudioManager::PlayAt(std::string_view sound, Ref<Node> sourceObject, float percentOfBaselineVolume) {
    if (Exists()) PlayAt(GetClip(sound), sourceObject, percentOfBaselineVolume);
}

void AudioManager::PlayAt(Ptr<SoundClip> clip, Ref<Node> sourceObject, float percentOfBaselineVolume) {
    if (!clip || !S().IsSoundOn || S().PlayingAudioCnt >= k_maxPlaying || !Exists()) return;
    if (IsHidden(sourceObject)) return;
    if (S().Frame != Time::FrameNumber()) {
        S().Frame = Time::FrameNumber();
        S().InFrame.Clear();
    }
    if (S().InFrame.Contains(clip)) return;
    S().InFrame.Add(clip);
    NewPlayer(sourceObject, false)->Init(clip, percentOfBaselineVolume);
    ++S().PlayingAudioCnt;
}

int AudioManager::LoopAt(std::string_view sound, Ref<Node> sourceObject) {
    if (!S().IsSoundOn || !Exists() || IsHidden(sourceObject)) return -1;
    Ptr<SoundClip> clip = GetClip(sound);
    if (!clip) return -1;
    int id = ++S().LoopId;
    Ref<Component_PlayingAudio> audio = NewPlayer(sourceObject, true);
    audio->InitLoop(clip, id);
    S().Loops.Add(id, audio);
    return id;
}

void AudioManager::StopLoop(int id) {
    if (Ref<Component_PlayingAudio> audio = S().Loops.Get(id)) Destroy(audio->GetNode());  // fades it out
}

void AudioManager::AudioStopped(const Component_PlayingAudio& audio) {
    if (audio.LoopID() == Component_PlayingAudio::k_NONE)
        --S().PlayingAudioCnt;
    else
        S().Loops.Remove(audio.LoopID());
}

void AudioManager::PlayDialogClosedSound() {
    const List<Ptr<SoundClip>>& clips = AudioLibrary::FindBundle("SFX_Bundle_PageFlipSound")->Clips();
    if (clips.Count() > 2) Play(clips[2]);
}

Ptr<SoundClip> AudioManager::GetClip(std::string_view sound, BundlePlayTypeID type,
                                     std::optional<int> itemLevel) {
    if (sound.empty()) return nullptr;
    bool isBundle = sound.find("Bundle") != sound.npos;
    if (!AudioLibrary::Has(sound)) {
        ReportFault(std::string("Could not get audio clip ") + (isBundle ? "bundle " : "") +
                    "variable via variable name with reflection in AudioManager. Trying to find "
                    "variable: " +
                    std::string(sound));
        return nullptr;
    }
    if (!isBundle) return AudioLibrary::FindClip(sound);
    Ptr<ClipBundle> bundle = AudioLibrary::FindBundle(sound);
    const List<Ptr<SoundClip>>& clips = bundle->Clips();
    switch (type) {
        case BundlePlayTypeID::Sequential: {
            int& next = S().Next.GetOrAdd(bundle);
            int index = next;
            next = (next + 1) % clips.Count();
            return clips[index];
        }
        case BundlePlayTypeID::Random: return GlobalHelpers::RandomElement(clips);
        case BundlePlayTypeID::BasedOnItemLevel:
            if (!itemLevel)
                ReportFault(
                    "Trying to play bundle based on item level, but no item level was passed in. Use the "
                    "AudioBundle.GetClip() that takes an int as an item level");
            return clips[(std::max(itemLevel.value_or(0), 1) - 1) % clips.Count()];
    }
    ReportFault("Unimplemented BundlePlayTypeID in AudioBundle.GetClip(): " + EnumText(type));
    return clips[0];
}

Ptr<SoundClip> AudioManager::CurrencyHitUI_SFX(CurrencyID currency) {
    switch (currency) {
        case CurrencyID::Emblems:
        case CurrencyID::Stone:
        case CurrencyID::Premium:
        case CurrencyID::Energy: return AudioLibrary::FindClip("SFX_EmblemHitsUI");
        default: return nullptr;
    }
}
