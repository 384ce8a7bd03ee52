#include "engine/audio/Register.h"

#include "engine/audio/AudioSource.h"
#include "engine/core/Frame.h"
#include "engine/templates/SceneLoader.h"

void RegisterAudio() {
    RegisterComponent<AudioSource>();
    AddToFrame(FrameStep::LateUpdate, AudioDevice::Update);
    Scenes::BeforeFirst(AudioLibrary::Load);
}
