#include "fx/Register.h"

#include "data/RowReader.h"
#include "engine/script/Console.h"
#include "fx/Accelerometer.h"
#include "fx/AccelerometerParallaxLayer.h"
#include "fx/AudioManager.h"
#include "fx/Component_AnimationEvent.h"
#include "fx/Component_BaseAnimTween.h"
#include "fx/Component_Blinker.h"
#include "fx/Component_GameObjBaseAnimTween.h"
#include "fx/Component_LocalPositionFixer.h"
#include "fx/Component_MaintainScale.h"
#include "fx/Component_ParticleAutoKill.h"
#include "fx/Component_RotatesWithMovement.h"
#include "fx/Component_ShakeWatcher.h"
#include "fx/GameObjectTouchScale.h"
#include "fx/GyroReflectionOffsetController.h"
#include "fx/GyroscopeEffect_TransformMovement.h"
#include "fx/HomeMusicSelection.h"
#include "fx/MusicManager.h"
#include "fx/ZoFlying.h"
#include "fx/ZoRotator.h"

void RegisterFx() {
    RegisterComponent<Accelerometer>();
    RegisterComponent<AccelerometerParallaxLayer>();
    RegisterComponent<GyroReflectionOffsetController>();
    RegisterComponent<GyroscopeEffect_TransformMovement>();
    RegisterComponent<AudioManager>();
    RegisterComponent<Component_BaseAnimTween>();
    RegisterComponent<Component_AnimationEvent>();
    RegisterComponent<Component_Blinker>();
    RegisterComponent<Component_GameObjBaseAnimTween>();
    RegisterComponent<Component_LocalPositionFixer>();
    RegisterComponent<Component_MaintainScale>();
    RegisterComponent<Component_RotatesWithMovement>();
    RegisterComponent<GameObjectTouchScale>();
    RegisterComponent<ZoFlying>();
    RegisterComponent<ZoRotator>();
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
