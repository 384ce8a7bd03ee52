#include "fx/Register.h"

#include "fx/AudioManager.h"
#include "fx/Component_ParticleAutoKill.h"
#include "fx/Component_ShakeWatcher.h"
#include "fx/MusicManager.h"

void RegisterFx() {
    RegisterComponent<AudioManager>();
    RegisterComponent<Component_ShakeWatcher>();
    RegisterComponent<Component_ParticleAutoKill>();
    RegisterComponent<MusicManager>();
    RegisterComponent<Component_PlayingAudio>();
}
