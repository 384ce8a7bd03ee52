#include "engine/audio/Register.h"

#include "engine/audio/AudioSource.h"

void RegisterAudio() {
    RegisterComponent<AudioSource>();
}
