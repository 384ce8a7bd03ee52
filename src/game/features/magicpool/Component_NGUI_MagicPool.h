#pragma once
#include "engine/core/List.h"
#include "features/magicpool/MagicPoolMgr.h"
#include "popups/Component_NGUI_ModalDialog_ThreeButton.h"

class Ticket;
class UiButton;
class UiLabel;
class UiProgressBar;
class UiSlider;
class UiSprite;
class UiToggle;

/// The magic pool: how full it is and how to fill it, and what its magic can do, and for how long. Requests
/// and questions replace the popup, and return to it.
class Component_NGUI_MagicPool : public Component_NGUI_ModalDialog_ThreeButton {
public:
    static constexpr int ActionStep = 30;  // minutes from one duration to the next

    void InitFromDefinition(Shared<ModalDialogDefinition> definition) override;
    void Start() override;
    void Update() override;
    static void Describe(Fields<Component_NGUI_MagicPool>& fields);
    static bool CanAddEnergy();
    /// Opens the view for refills in place of the current popup.
    static void OpenByCharge();

    void OnTapChargeBar();
    void StartAction();
    void StopAction();
    void OnUpperTime() { ChangeTime(1); }
    void OnDownTime() { ChangeTime(-1); }
    void OnSliderChanged();
    void OnBuy();
    void OnFillAll();
    void OnAds();
    void OnSilverCharge();

private:
    void Fresh();
    void ShowFeature(int feature, int timeIndex);
    void ShowRefill();
    void ShowTime();
    void ChangeTime(int steps);
    int Minutes() const;
    int LastIndex() const;
    bool IsRunning() const;
    bool IsFull() const;  // tells the player if it is
    Task<> AskToStart();
    Task<> AskToStop();
    Task<> AskForSilver();
    Task<> AskToUpgrade();

    Ptr<const MagicAction> m_action;  // the feature shown; none for the charge view
    int m_feature = 0, currentTimeIndex = 0;
    bool m_isMovedByCode = false;

    Ref<UiLabel> progressLabel, DesTitle, DesInfo, DisabledInfo, MinTime, MaxTime, SelectedTime, m_refillWait;
    Ref<Ticket> m_refill;
    Ref<UiProgressBar> progress;
    Ref<UiToggle> ChargeBarToggle;
    List<Ref<UiToggle>> Features;
    Ref<UiSprite> FeatureIcon;
    Ref<Node> ChargeContainer, ActionContainer, ActionEnabledContainer, ActionDisabledContainer,
        ControllerContainer, InOperationContainer, Btn_Upgrade;
    Ref<UiButton> Btn_ON, Btn_OFF, Btn_Time_Up, Btn_Time_Down;
    Ref<UiSlider> TimeSlider;
};

/// On the HUD's thread while magic is active, with the time left; in the drawer from the day on
/// which the pool appears.
class Component_HUD_MagicPoolBtn : public Component {
public:
    void Start() override;
    void Update() override;
    void Open();
    /// Announces magic that ended by itself; none if the player already knows.
    static Shared<ModalDialogDefinition> TellEnd();
    static void Describe(Fields<Component_HUD_MagicPoolBtn>& fields);

private:
    void Refresh();
    Task<> Ask();

    Ref<Node> Main, CoolDownGO;
    Ref<UiSprite> ActionIcon;
    Ref<UiLabel> CoolDown;
    bool checkFinish = false;
};

/// The magic's remaining time, shown on things that it affects.
class Component_MPActionCoolDown : public Component {
public:
    void Awake() override;
    static void Describe(Fields<Component_MPActionCoolDown>& fields);

private:
    Ref<UiLabel> CoolDown;
    Ref<Node> m_plate;          // shown together with the time
    std::string CoolDownI2Key;  // the term of the surrounding text
};
