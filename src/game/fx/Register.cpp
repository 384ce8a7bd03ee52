#include "fx/Register.h"

#include "core/game/Game.h"
#include "core/game/SavedParts.h"
#include "core/game/SceneScript.h"
#include "data/RowReader.h"
#include "engine/script/Console.h"
#include "fx/ChristmasHat.h"
#include "fx/Component_AutoKillTimer.h"
#include "fx/Component_MaintainScale.h"
#include "fx/Component_RandomizedSprite.h"
#include "fx/Component_SetRenderQueue.h"
#include "fx/Flasher.h"
#include "fx/FloatingText.h"
#include "fx/ShadowCompanion.h"
#include "fx/WidgetGIF.h"
#include "fx/motion/Accelerometer.h"
#include "fx/motion/AccelerometerParallaxLayer.h"
#include "fx/motion/Component_AnimationEvent.h"
#include "fx/motion/Component_BaseAnimTween.h"
#include "fx/motion/Component_Blinker.h"
#include "fx/motion/Component_BurstToTarget.h"
#include "fx/motion/Component_GameObjBaseAnimTween.h"
#include "fx/motion/Component_LocalPositionFixer.h"
#include "fx/motion/Component_RotatesWithMovement.h"
#include "fx/motion/Component_ShakeWatcher.h"
#include "fx/motion/GameObjectTouchScale.h"
#include "fx/motion/GyroReflectionOffsetController.h"
#include "fx/motion/GyroscopeEffect_TransformMovement.h"
#include "fx/motion/ZoFlying.h"
#include "fx/motion/ZoRotator.h"
#include "fx/particles/Component_EffectController.h"
#include "fx/particles/Component_ParticleAutoKill.h"
#include "fx/particles/Component_ParticleSortingLayer.h"
#include "fx/particles/Component_ParticleStopDeath.h"
#include "fx/particles/CriticalMassRemoval.h"
#include "fx/particles/PlayEffectAfterDelay.h"
#include "fx/particles/RemoveParticlesOnLoadFromSave.h"
#include "fx/particles/SnowGlobeSnowSystem.h"
#include "fx/sound/HomeMusicSelection.h"
#include "save/records/PlayerRecord.h"
#include "save/records/SettingsRecord.h"
#include "sound/AudioManager.h"
#include "sound/MusicManager.h"
#include "ui/notices/Announcements.h"

void RegisterFx() {
    AddMusicOptions();
    RegisterComponent<Accelerometer>();
    RegisterComponent<AccelerometerParallaxLayer>();
    RegisterComponent<GyroReflectionOffsetController>();
    RegisterComponent<GyroscopeEffect_TransformMovement>();
    RegisterComponent<AudioManager>();
    RegisterComponent<ChristmasHat>();
    RegisterComponent<Component_AutoKillTimer>();
    RegisterComponent<Component_BurstToTarget>();
    RegisterSettings<Component_BurstToTarget::BurstSettings>("BurstSettings");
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
    Announcements::Add(AnnouncementID::CampMusic, &HomeMusicSelection::TakeDue);
    SceneScript::At(SceneMoment::CampLoaded, [] {
        if (std::exchange(Game::S().NeedShowChangeCampMusic, false)) HomeMusicSelection::Offer();
    });
    RegisterComponent<MusicInfo>();
    RegisterTable<MusicData>(ExcelTextDatabase::HomeMusic);
    LoadScript::Read(LoadScriptID::TomeTips, &MusicData::LoadMusicData);
    LoadScript::Read(LoadScriptID::LoadAudioManager, &AudioLibrary::DecodeShort);
    Console::AddValue("sounds", [] { return std::to_string(AudioManager::S().PlayingAudioCnt); });
    SavedParts<SaveData_PlayerData>::AddPairs([](auto& saved, auto copy) {
        copy(saved.m_MusicMutiple, MusicManager::S().MusicMultiple);
        copy(saved.m_HomeMusicIndex, MusicManager::S().HomeMusicIndex);
    });
    SavedParts<SaveData_Settings>::AddPairs([](auto& saved, auto copy) {
        copy(saved.m_soundOn, AudioManager::S().IsSoundOn);
        copy(saved.m_musicOn, MusicManager::S().IsMusicOn);
        copy(saved.m_effectToggle, Component_EffectController::S().EffectEnabled);
    });
    Console::AddValue("musicstate", []() -> std::string {
        if (!MusicManager::Exists()) return "none";
        Ref<Component_PlayingAudio> player = MusicManager::Instance()->AudioPlayer();
        return player->Source()->IsMuted() ? "Muted" : EnumText(player->State());
    });
    Console::AddValue("music", [] {
        Ptr<SoundClip> track =
            MusicManager::Exists() ? MusicManager::Instance()->GetCurrentMusicTrack() : nullptr;
        return track ? track->Name() : std::string("none");
    });
}
