#pragma once
#include <string>

#include "engine/core/Component.h"
#include "popups/ModalDialogDefinition.h"

class UiButton;
class UiLabel;

/// The ways out of the camp and out of levels.
struct LevelExit {
    static constexpr const char* k_confirmKey = "WORLD_MAP_CONFIRM";

    /// For a press on the screen's corner: the camp may ask first, a level shows its options.
    static void Request();
    static void ShowLevelOptions();
    /// What the device's back key does if no open screen handles it.
    static void BackKeyPressed();
};

/// Leaves a level for the map or the camp, or restarts it. The music is quieter in the meantime.
class Component_NGUI_ModalLevelOptions : public Component, public IModalDialog {
public:
    void InitFromDefinition(Shared<ModalDialogDefinition> definition) override;
    void Update() override;
    void OnDisable() override;
    static void Describe(Fields<Component_NGUI_ModalLevelOptions>& fields);

private:
    void Event_WorldButtonPressed();
    void Event_CampButtonPressed();
    void Event_ResetLevelButtonPressed();
    void Event_CloseBoxPressed();
    void Hide(bool isLeaving);

    Ref<UiButton> m_buttonLoadHome;
    Ref<Node> m_buttonReset;
    Ref<UiLabel> m_labelBody;
    bool m_suppressMusicFadeIn = false;
};

/// Before that, offers more time for a challenge.
class Modal_ChallengeExit : public Component, public IModalDialog {
public:
    void InitFromDefinition(Shared<ModalDialogDefinition>) override {}
    void Update() override;
    static void Describe(Fields<Modal_ChallengeExit>& fields);

private:
    void OnShopClicked();
    void OnGetMoreTimeClicked();
    void ExitAnyway();
    void Hide();
};
