#include "fx/AudioManager.h"

#include <algorithm>

#include "engine/core/Time.h"
#include "foundation/GlobalHelpers.h"
#include "fx/Component_PlayingAudio.h"
#include "ui/GuiManager.h"

void AudioManager::Describe(Fields<AudioManager>& fields) {
    fields.Require("player", &AudioManager::m_player);
}

Ref<Component_PlayingAudio> AudioManager::NewPlayer(Ref<Node> parent) {
    Ref<AudioManager> manager = Instance();
    return manager->m_player->Create(parent ? parent : manager->GetNode())
        ->GetComponent<Component_PlayingAudio>();
}

void AudioManager::PlayAt(Ptr<SoundClip> clip, Ref<Node> sourceObject, float percentOfBaselineVolume) {
    if (!clip || !S().IsSoundOn || S().PlayingAudioCnt >= k_maxPlaying || !Exists()) return;
    if (S().Frame != Time::FrameNumber()) {
        S().Frame = Time::FrameNumber();
        S().InFrame.Clear();
    }
    if (S().InFrame.Contains(clip)) return;
    S().InFrame.Add(clip);
    NewPlayer(sourceObject)->Init(clip, percentOfBaselineVolume);
    ++S().PlayingAudioCnt;
}

void AudioManager::Play(std::string_view bundle, BundlePlayTypeID type, int itemLevel) {
    Play(GetClip(AudioLibrary::FindBundle(bundle), type, itemLevel));
}

void AudioManager::PlayDialogClosedSound() {
    const List<Ptr<SoundClip>>& clips = AudioLibrary::FindBundle("SFX_Bundle_PageFlipSound")->Clips();
    if (clips.Count() > 2) Play(clips[2]);
}

int AudioManager::LoopAt(Ptr<SoundClip> clip, Ref<Node> sourceObject) {
    if (!S().IsSoundOn || !Exists()) return -1;
    int id = ++S().LoopId;
    Ref<Component_PlayingAudio> audio = NewPlayer({});
    audio->InitLoop(clip, id, sourceObject);
    S().Loops.Add(id, audio);
    return id;
}

void AudioManager::StopLoop(int id) {
    if (Ref<Component_PlayingAudio> audio = S().Loops.Get(id)) audio->KillAudioManually();
}

void AudioManager::AudioStopped(Component_PlayingAudio& audio) {
    if (audio.LoopID() == Component_PlayingAudio::k_NONE)
        --S().PlayingAudioCnt;
    else
        S().Loops.Remove(audio.LoopID());
}

Ptr<SoundClip> AudioManager::GetClip(Ptr<ClipBundle> bundle, BundlePlayTypeID type, int itemLevel) {
    if (!bundle || bundle->Clips().IsEmpty()) return nullptr;
    const List<Ptr<SoundClip>>& clips = bundle->Clips();
    switch (type) {
        case BundlePlayTypeID::Sequential: {
            int& next = S().Next.GetOrAdd(bundle);
            int index = next;
            next = (next + 1) % clips.Count();
            return clips[index];
        }
        case BundlePlayTypeID::Random: return GlobalHelpers::RandomElement(clips);
        case BundlePlayTypeID::BasedOnItemLevel: return clips[(std::max(itemLevel, 1) - 1) % clips.Count()];
    }
    return clips[0];
}
