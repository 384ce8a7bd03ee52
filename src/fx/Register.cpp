#include "fx/Register.h"

#include "fx/AudioManager.h"
#include "fx/MusicManager.h"

void RegisterFx() {
    RegisterComponent<AudioManager>();
    RegisterComponent<MusicManager>();
    RegisterComponent<Component_PlayingAudio>();
}
