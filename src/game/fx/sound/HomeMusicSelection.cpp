#include "fx/sound/HomeMusicSelection.h"

#include "core/game/Game.h"
#include "core/game/GameSettings.h"
#include "engine/text/Localization.h"
#include "engine/ui/FillRows.h"
#include "engine/ui/Ui.h"
#include "engine/ui/UiProgressBar.h"
#include "engine/ui/UiScrollView.h"
#include "objects/merge/DrawnObject.h"
#include "popups/Component_NGUI_UITransition.h"
#include "popups/ModalGenericDefinition.h"
#include "popups/PopupManager.h"
#include "popups/ToastMgr.h"
#include "save/engine/ZoSaveLoad.h"
#include "sound/AudioManager.h"
#include "sound/MusicManager.h"
#include "text/ScriptLocalization.h"

namespace {
constexpr const char* k_template = "HomeMusicSelection";

struct Offered {
    bool isDue = false;
};

struct Definition : ModalDialogDefinition {
    explicit Definition(int tag) : ModalDialogDefinition(k_template), Tag(tag) {}
    int Tag;
};

void PlayToggle(bool isOn) {
    AudioManager::Play(isOn ? "SFX_OptionToggleOn" : "SFX_OptionToggleOff");
}
}  // namespace

void MusicInfo::Describe(Fields<MusicInfo>& fields) {
    using T = MusicInfo;
    fields.Require<&T::MusicName>().Require<&T::Toggle>();
    fields.Require<&T::MusicController>().Require<&T::Lock>();
    fields.Handler<&T::OnMusicClick>().Handler<&T::ClickLock>();
}

void MusicInfo::SetData(const MusicData& data, int track) {
    m_track = track;
    SetText(MusicName, ScriptLocalization::Get("Music/" + data.ID));
    bool isLocked = data.Locked && !GameSettings::S().OwnedMusic.Contains(data.ID);
    Show(MusicController, !isLocked);
    Show(Lock, isLocked);
    SetChosen(Toggle, GetComponentInParent<HomeMusicSelection>()->PickedTrack() == track);
}

void MusicInfo::OnMusicClick(bool isOn) {
    Ref<HomeMusicSelection> chooser = GetComponentInParent<HomeMusicSelection>();
    Ref<MusicManager> music = MusicManager::Instance();
    chooser->m_selected = isOn ? m_track : -1;
    if (!isOn) return music->StopTrack();
    music->RequestTrack(music->HomeTracks().at(size_t(m_track)), music->GetHomeMusicVolumeFinal(0), false, 1,
                        0.3f, false, 1);
}

void MusicInfo::ClickLock() {
    ToastMgr::Toast(ScriptLocalization::Script::NewMusicTips_2());
}

void HomeMusicSelection::Describe(Fields<HomeMusicSelection>& fields) {
    using T = HomeMusicSelection;
    fields.Require<&T::MusicGrid>().Add<&T::Volumes>().Add<&T::Tags>();
    fields.Require<&T::m_musicToggle>().Require<&T::m_soundToggle>();
    fields.Handler<&T::ShowTag1>().Handler<&T::ShowTag2>();
    fields.Handler<&T::OnVolumeChange>().Handler<&T::SaveAndExit>();
    fields.Handler<&T::Event_MusicToggle>().Handler<&T::Event_SoundToggled>();
}

void HomeMusicSelection::Show(int tag) {
    PopupManager::Show(Make<Definition>(tag));
}

void HomeMusicSelection::Offer() {
    Static<Offered>().isDue = DrawnObject::Here().TotalDragonPower >= 1;
}
Shared<ModalDialogDefinition> HomeMusicSelection::TakeDue() {
    constexpr int k_musicFromAfar = 1;
    if (!Game::InAHomeArea() || !std::exchange(Static<Offered>().isDue, false)) return {};
    auto question = Make<ModalGeneric2ButtonDefinition>(Localization::Get("Dialogs/Settings_Music"),
                                                        Localization::Get("Script/MusicPlayConfirm_Body"), "",
                                                        "MusicPlayConfirm");
    question->ConfirmCallback = [] { Show(k_musicFromAfar); };
    return question;
}

void HomeMusicSelection::InitFromDefinition(Shared<ModalDialogDefinition> definition) {
    MusicManager::Statics& music = MusicManager::S();
    music.InEditMode = true;
    music.EditMultiple = music.MusicMultiple;
    m_selected = -1;
    if (size_t(music.MusicMultiple) < Volumes.size()) SetChosen(Volumes[size_t(music.MusicMultiple)], true);
    ShowVolume();
    SetChosen(m_musicToggle, music.IsMusicOn);
    SetChosen(m_soundToggle, AudioManager::S().IsSoundOn);
    Shared<Definition> own = definition.As<Definition>();
    int tag = own ? own->Tag : 0;
    SetChosen(Tags.at(size_t(tag)), true);
    ShowTag(tag);
}

int HomeMusicSelection::PickedTrack() const {
    return m_selected >= 0 ? m_selected : MusicManager::S().HomeMusicIndex;
}

void HomeMusicSelection::ShowTag(int tag) {
    const std::vector<Ptr<SoundClip>>& tracks = MusicManager::Instance()->HomeTracks();
    std::vector<std::pair<const MusicData*, int>> shown;  // pairs of music and track number
    for (const auto& [id, data] : MusicData::S().MusicDataMap)
        for (size_t track = 0; track < tracks.size(); ++track)
            if (data.Tag == tag && tracks[track]->Name() == id) shown.emplace_back(&data, int(track));
    FillRows<MusicInfo>(MusicGrid, "HomeMusicSelection_Row", shown,
                        [](MusicInfo& row, const auto& music) { row.SetData(*music.first, music.second); });
    MusicGrid->GetComponentInParent<UiScrollView>()->ResetPosition();
}

void HomeMusicSelection::ShowTag1(bool isOn) {
    if (isOn) ShowTag(0);
}
void HomeMusicSelection::ShowTag2(bool isOn) {
    if (isOn) ShowTag(1);
}

/// The bars are filled up to the chosen one. The loudest comes first.
void HomeMusicSelection::ShowVolume() const {
    for (size_t step = 0; step < Volumes.size(); ++step)
        Volumes[step]->GetComponentInChildren<UiProgressBar>()->SetValue(
            int(step) >= MusicManager::S().EditMultiple ? 1 : 0);
}

void HomeMusicSelection::OnVolumeChange(bool isOn) {
    if (!isOn) return;
    for (size_t step = 0; step < Volumes.size(); ++step)
        if (Volumes[step]->IsChosen()) MusicManager::S().EditMultiple = int(step);
    ShowVolume();
    MusicManager::Instance()->UpdateHomeVolume();
}

void HomeMusicSelection::Event_MusicToggle(bool isOn) {
    MusicManager::Instance()->MusicToggled(isOn);
    PlayToggle(isOn);
}
void HomeMusicSelection::Event_SoundToggled(bool isOn) {
    AudioManager::S().IsSoundOn = isOn;
    PlayToggle(isOn);
}

void HomeMusicSelection::SaveAndExit() {
    GetComponent<Component_NGUI_UITransition>()->Hide();
}

void HomeMusicSelection::OnDisable() {
    MusicManager::Statics& music = MusicManager::S();
    if (!std::exchange(music.InEditMode, false)) return;
    music.MusicMultiple = music.EditMultiple;
    if (m_selected >= 0) music.HomeMusicIndex = m_selected;
    if (MusicManager::Exists()) MusicManager::Instance()->UpdateHomeVolume();
    if (Game::S().IsShuttingDown) return;
    ZoSaveLoad::SavePlayerData();
    ToastMgr::Toast(ScriptLocalization::Script::HomeMusic_SetOk());
}
