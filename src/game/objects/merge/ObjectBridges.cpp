// Small parts that connect objects to the rest of the game.
#include "core/game/Game.h"
#include "core/game/GameSettings.h"
#include "engine/core/Scene.h"
#include "engine/ui/Ui.h"
#include "objects/merge/AutoReplaceDrawn.h"
#include "objects/merge/Component_DarwnObjectBridge.h"
#include "objects/merge/Component_LevelMergeRequiresOverlap.h"
#include "objects/merge/DrawnObject.h"
#include "popups/PopupManager.h"
#include "sound/AudioManager.h"
#include "ui/BouncingArrow.h"

void Component_DarwnObjectBridge::SetDrawnObject(Ref<DrawnObject> object) {
    _drawnObject = object;
    if (!_uniTaskCompletionSource) return;
    auto waiting = *_uniTaskCompletionSource;
    _uniTaskCompletionSource.reset();
    waiting.Set(object);
}
Task<Ref<DrawnObject>> Component_DarwnObjectBridge::GetDrawnObject() {
    if (_drawnObject) co_return _drawnObject;
    if (!_uniTaskCompletionSource) _uniTaskCompletionSource.emplace();
    co_return co_await _uniTaskCompletionSource->GetTask();
}
void Component_DarwnObjectBridge::OnDestroy() {
    if (_uniTaskCompletionSource) _uniTaskCompletionSource->Cancel();
    _uniTaskCompletionSource.reset();
}

void AutoReplaceDrawn::Start() {
    Ref<DrawnObject> object = GetComponent<DrawnObject>();
    if (LootTable && object)
        object->TrySetToSetToDying(DeathReasonID::HarvestedAway);
    else
        Destroy(Ref<Component>(this));
}

void Component_LevelMergeRequiresOverlap::Start() {
    GameSettings::S().OverlayMergeEnabled.Subscribe(
        {this, &Component_LevelMergeRequiresOverlap::FollowOption});
}
void Component_LevelMergeRequiresOverlap::FollowOption(bool isOn) {
    Show(GetNode(), isOn && Game::InAwayLevel());
    // Without this switch the player couldn't turn it off.
    if (!isOn) GameSettings::S().LevelMergeRequiresOverlapToInitiate = false;
    OnChanged();
}
void Component_LevelMergeRequiresOverlap::OnChanged() {
    bool isOn = GameSettings::S().LevelMergeRequiresOverlapToInitiate;
    Show(On, isOn);
    Show(Off, !isOn);
}
void Component_LevelMergeRequiresOverlap::OnToggleClick() {
    BouncingArrow::Disable(HelpArrowTypeID::OverlayMerge);
    GameSettings& settings = GameSettings::S();
    settings.LevelMergeRequiresOverlapToInitiate = !settings.LevelMergeRequiresOverlapToInitiate;
    OnChanged();
    if (settings.TutorialOn && !settings.OverlayTipsSeen) {
        PopupManager::Show("ModalDialogOverlapTips");
        settings.OverlayTipsSeen = true;
    }
    // The reverse of the settings screen: switching this on sounds like "off", because fewer things merge.
    AudioManager::Play(settings.LevelMergeRequiresOverlapToInitiate ? "SFX_OptionToggleOff"
                                                                    : "SFX_OptionToggleOn");
}
