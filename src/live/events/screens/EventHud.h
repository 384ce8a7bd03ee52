#pragma once
#include "engine/core/Component.h"
#include "engine/core/Shared.h"
#include "engine/core/Task.h"

class ModalDialogDefinition;
class UiLabel;
class UiProgressBar;
class UiSprite;
class ZoEventDefinition;

// What surrounds the event's bar in its level.

/// How much longer the current event lasts.
class HUD_EventCountdown : public Component {
public:
    void Update() override;
    static void Describe(Fields<HUD_EventCountdown>& fields);

private:
    Ref<UiLabel> Label;
};

/// How many goals of the event's level are reached. Opens the reward for all of them.
class HUD_EventMissionProgressBar : public Component {
public:
    void OnEnable() override;
    void OnClick();
    /// Announces the reward for all goals to players who have reached some but don't know of it, if any.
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

/// Opens the event's offer, and shows the time left for it.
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
