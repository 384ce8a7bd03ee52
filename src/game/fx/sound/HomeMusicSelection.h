#pragma once
#include "engine/core/Task.h"
#include "engine/ui/UiGrid.h"
#include "engine/ui/UiLabel.h"
#include "engine/ui/UiToggle.h"
#include "popups/ModalDialogDefinition.h"
#include "sound/MusicData.h"

class HomeMusicSelection;
class SoundClip;

/// A piece of music in the chooser. Selecting it plays it.
class MusicInfo : public Component {
public:
    void SetData(const MusicData& data, int track);
    void OnMusicClick(bool isOn);
    void ClickLock();

    static void Describe(Fields<MusicInfo>& fields);

private:
    int m_track = 0;  // number among the camp's tracks
    Ref<UiLabel> MusicName;
    Ref<Node> MusicController, Lock;  // only one of them is shown
    Ref<UiToggle> Toggle;
};

/// The popup for choosing the camp's music and all volumes. Choices are heard at once, and
/// kept however it is closed.
class HomeMusicSelection : public Component, public IModalDialog {
public:
    static void Show(int tag = 0);
    /// For players who knew the camp before it had its own music: offers it when they have time.
    static void Offer();
    static Shared<ModalDialogDefinition> TakeDue();

    void InitFromDefinition(Shared<ModalDialogDefinition> definition) override;
    void OnDisable() override;
    void ShowTag1(bool isOn);
    void ShowTag2(bool isOn);
    void OnVolumeChange(bool isOn);
    void Event_MusicToggle(bool isOn);
    void Event_SoundToggled(bool isOn);
    void SaveAndExit();

    static void Describe(Fields<HomeMusicSelection>& fields);

private:
    friend class MusicInfo;
    void ShowTag(int tag);
    void ShowVolume() const;
    int PickedTrack() const;

    Ref<UiGrid> MusicGrid;
    std::vector<Ref<UiToggle>> Volumes;  // one per volume step
    std::vector<Ref<UiToggle>> Tags;
    Ref<UiToggle> m_musicToggle, m_soundToggle;
    int m_selected = -1;  // the track selected in this popup
};
