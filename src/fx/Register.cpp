#include "fx/Register.h"

#include "data/RowReader.h"
#include "engine/script/Console.h"
#include "fx/Accelerometer.h"
#include "fx/AccelerometerParallaxLayer.h"
#include "fx/AudioManager.h"
#include "fx/ChristmasHat.h"
#include "fx/Component_AnimationEvent.h"
#include "fx/Component_AutoKillTimer.h"
#include "fx/Component_BaseAnimTween.h"
#include "fx/Component_Blinker.h"
#include "fx/Component_BurstToTarget.h"
#include "fx/Component_EffectController.h"
#include "fx/Component_GameObjBaseAnimTween.h"
#include "fx/Component_LocalPositionFixer.h"
#include "fx/Component_MaintainScale.h"
#include "fx/Component_ParticleAutoKill.h"
#include "fx/Component_ParticleSortingLayer.h"
#include "fx/Component_ParticleStopDeath.h"
#include "fx/Component_RandomizedSprite.h"
#include "fx/Component_RotatesWithMovement.h"
#include "fx/Component_SetRenderQueue.h"
#include "fx/Component_ShakeWatcher.h"
#include "fx/CriticalMassRemoval.h"
#include "fx/Flasher.h"
#include "fx/FloatingText.h"
#include "fx/GameObjectTouchScale.h"
#include "fx/GyroReflectionOffsetController.h"
#include "fx/GyroscopeEffect_TransformMovement.h"
#include "fx/HomeMusicSelection.h"
#include "fx/MusicManager.h"
#include "fx/PlayEffectAfterDelay.h"
#include "fx/RemoveParticlesOnLoadFromSave.h"
#include "fx/ShadowCompanion.h"
#include "fx/SnowGlobeSnowSystem.h"
#include "fx/WidgetGIF.h"
#include "fx/ZoFlying.h"
#include "fx/ZoRotator.h"

void RegisterFx() {
    RegisterComponent<Accelerometer>();
    RegisterComponent<AccelerometerParallaxLayer>();
    RegisterComponent<GyroReflectionOffsetController>();
    RegisterComponent<GyroscopeEffect_TransformMovement>();
    RegisterComponent<AudioManager>();
    RegisterComponent<ChristmasHat>();
    RegisterComponent<Component_AutoKillTimer>();
    RegisterComponent<Component_BurstToTarget>();
    RegisterComponent<Component_EffectController>();
    RegisterComponent<Component_ParticleSortingLayer>();
    RegisterComponent<Component_ParticleStopDeath>();
    RegisterComponent<Component_RandomizedSprite>();
    RegisterComponent<Component_SetRenderQueue>();
    RegisterComponent<CriticalMassRemoval>();
    RegisterComponent<Flasher>();
    RegisterComponent<FloatingText>();
    RegisterComponent<PlayEffectAfterDelay>();
    RegisterComponent<RemoveParticlesOnLoadFromSave>();
    RegisterComponent<ShadowCompanion>();
    RegisterComponent<SnowGlobeSnowSystem>();
    RegisterComponent<WidgetGIF>();
    RegisterComponent<SnowGlobeSnowParticle>();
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
    RegisterTable<MusicData>(ExcelTextDatabase::HomeMusic);
    Console::AddValue("music", [] {
        Ptr<SoundClip> track =
            MusicManager::Exists() ? MusicManager::Instance()->GetCurrentMusicTrack() : nullptr;
        return track ? track->Name() : std::string("none");
    });
}
