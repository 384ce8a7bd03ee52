#pragma once
#include "engine/core/Task.h"
#include "engine/ui/UiGrid.h"
#include "engine/ui/UiLabel.h"
#include "engine/ui/UiToggle.h"
#include "popups/ModalDialogDefinition.h"
#include "sound/MusicData.h"

class HomeMusicSelection;
class SoundClip;

/// A piece of music in the chooser. Chosen, it plays.
class MusicInfo : public Component {
public:
    void SetData(const MusicData& data, int track);
    void OnMusicClick(bool isOn);
    void ClickLock();

    static void Describe(Fields<MusicInfo>& fields);

private:
    int m_track = 0;  // among those of the camp
    Ref<UiLabel> MusicName;
    Ref<Node> MusicController, Lock;  // one of them is shown
    Ref<UiToggle> Toggle;
};

/// The popup in which the player chooses the camp's music and how loud everything is. What is tried is heard
/// at once; closing it in whatever way keeps it.
class HomeMusicSelection : public Component, public IModalDialog {
public:
    static void Show(int tag = 0);
    /// For players who knew the camp before it had music of its own: asks, once they have time for it.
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
    std::vector<Ref<UiToggle>> Volumes;  // by step
    std::vector<Ref<UiToggle>> Tags;
    Ref<UiToggle> m_musicToggle, m_soundToggle;
    int m_selected = -1;  // track tried in this popup
};
