#include "fx/Register.h"

#include "data/RowReader.h"
#include "engine/script/Console.h"
#include "fx/AudioManager.h"
#include "fx/Component_BaseAnimTween.h"
#include "fx/Component_ParticleAutoKill.h"
#include "fx/Component_ShakeWatcher.h"
#include "fx/HomeMusicSelection.h"
#include "fx/MusicManager.h"

void RegisterFx() {
    RegisterComponent<AudioManager>();
    RegisterComponent<Component_BaseAnimTween>();
    RegisterComponent<Component_ShakeWatcher>();
    RegisterComponent<Component_ParticleAutoKill>();
    RegisterComponent<MusicManager>();
    RegisterComponent<Component_PlayingAudio>();
    RegisterComponent<HomeMusicSelection>();
    RegisterComponent<MusicInfo>();
    RegisterTable<MusicData>("HomeMusic");
    Console::AddValue("music", [] {
        Ptr<SoundClip> track =
            MusicManager::Exists() ? MusicManager::Instance()->GetCurrentMusicTrack() : nullptr;
        return track ? track->Name() : std::string("none");
    });
}
