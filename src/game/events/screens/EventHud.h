#pragma once
#include "engine/core/Component.h"
#include "engine/core/Shared.h"
#include "engine/core/Task.h"

class ModalDialogDefinition;
class UiLabel;
class UiProgressBar;
class UiSprite;
class ZoEventDefinition;

// Around the event's bar, in its level.

/// How long the present event still lasts.
class HUD_EventCountdown : public Component {
public:
    void Update() override;
    static void Describe(Fields<HUD_EventCountdown>& fields);

private:
    Ref<UiLabel> Label;
};

/// How many goals of the event's level are reached, and the way to what all of them bring.
class HUD_EventMissionProgressBar : public Component {
public:
    void OnEnable() override;
    void OnClick();
    /// What the goals bring, for who has reached some and doesn't know it; else none.
    static Shared<ModalDialogDefinition> DueReward();
    static void Describe(Fields<HUD_EventMissionProgressBar>& fields);

private:
    Task<> Watch();
    bool ShowProgress();

    Ref<Node> Tag, CompleteIcon;
    Ref<UiSprite> ChestIcon;
    Ref<UiProgressBar> ProgressBar;
    Ref<UiLabel> Label;
};

/// The way to the event's offer, with the time that is left for it.
class HUD_EventOfferButton : public Component {
public:
    void OnEnable() override;
    void OnClick();
    static void Describe(Fields<HUD_EventOfferButton>& fields);

private:
    static bool ShouldAppear();
    Task<> Watch();
    void ShowEvent(const ZoEventDefinition& event);

    Ref<Node> Button;
    Ref<UiSprite> Icon;
    Ref<UiLabel> TimeLabel;
};
