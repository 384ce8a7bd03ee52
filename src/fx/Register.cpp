#include "fx/Register.h"

#include "fx/AudioManager.h"
#include "fx/Component_ShakeWatcher.h"
#include "fx/MusicManager.h"

void RegisterFx() {
    RegisterComponent<AudioManager>();
    RegisterComponent<Component_ShakeWatcher>();
    RegisterComponent<MusicManager>();
    RegisterComponent<Component_PlayingAudio>();
}
