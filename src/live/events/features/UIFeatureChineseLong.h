#pragma once
#include "events/features/ChineseLongData.h"
#include "events/features/UI_FeatureController.h"
#include "popups/Component_NGUI_ModalDialog_ThreeButton.h"

class UiButton;
class UiLabel;
class UiProgressBar;
struct SaveFiles;

/// Shows when the next year beast appears.
class UIFeatureChineseLong : public ILevelFeature {
public:
    void Init(const ZoEventCustomData& event, const LevelData& level) override;
    void UpdateWithoutScale(float seconds) override;
    void ShowDialog();
    static void Describe(Fields<UIFeatureChineseLong>& fields);
    static void Register();

private:
    static ChineseLongData& Present();  // of the current level

    ChineseLongData::Config m_config;  // used if an event's own can't be read
    Shared<ChineseLongData> m_data;
    Ref<UiLabel> m_cooldown, m_count;
};

class ChineseLongDialogDefinition : public ModalDialogDefinition {
public:
    explicit ChineseLongDialogDefinition(Shared<ChineseLongData> data)
        : ModalDialogDefinition("ModalDialog_LiveEvent Nian"), data(data) {}
    Shared<ChineseLongData> data;
};

/// Lets the player call the great ones.
class Component_NGUI_ChineseLong : public Component_NGUI_ModalDialog_ThreeButton {
public:
    void InitFromDefinition(Shared<ModalDialogDefinition> definition) override;
    void Update() override;
    void SpawnEnemy();
    static void Describe(Fields<Component_NGUI_ChineseLong>& fields);

private:
    Shared<ChineseLongData> m_data;
    Ref<Node> m_phase0, m_phase1;  // only shown in one phase
    Ref<UiProgressBar> m_progress;
    Ref<UiLabel> m_progressLabel, m_count;
    Ref<UiButton> m_spawn;
};
