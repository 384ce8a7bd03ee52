#pragma once
#include "popups/Component_NGUI_ModalDialog_ThreeButton.h"

class UiLabel;
class UiWidget;

/// Shows the state of the player's own pass.
class DailyGemsDefinition : public ModalDialogDefinition {
public:
    explicit DailyGemsDefinition(bool isGiven)
        : ModalDialogDefinition("ModalCollectDailyGems"), IsGiven(isGiven) {}
    bool IsGiven;  // today's gems have just been given
};

class Component_NGUI_ModalCollectDailyGems : public Component_NGUI_ModalDialog_ThreeButton {
public:
    void InitFromDefinition(Shared<ModalDialogDefinition> definition) override;
    void Start() override;
    void Update() override;
    void Event_OkayClicked();
    static void Describe(Fields<Component_NGUI_ModalCollectDailyGems>& fields);

private:
    bool m_isGiven = false;
    Ref<UiLabel> BodyText, Label_Countdown, Label_PlusGems;
    Ref<Node> Label_ComeBackTomorrow, Label_CollectionComplete;
    Ref<UiWidget> m_burstParticlesInFrontOfThis;
};
