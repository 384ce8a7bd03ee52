#include "engine/audio/Register.h"

#include "engine/audio/AudioSource.h"
#include "engine/templates/SceneLoader.h"

void RegisterAudio() {
    RegisterComponent<AudioSource>();
    Scenes::BeforeFirst(AudioLibrary::Load);
}
