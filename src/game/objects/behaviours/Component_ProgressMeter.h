#pragma once
#include <string>
#include <vector>

#include "engine/core/Callback.h"
#include "engine/core/Component.h"

class Component_SpeedUpButton;
class DrawnObject;
class UiLabel;
class UiProgressBar;
class UiWidget;

/// A panel over something on the board: a bar for the progress of work, or for hit points. Hidden while its
/// object is busy. Words on it disappear where they couldn't be read, and keep clear of other panels.
class Component_ProgressMeter : public Component {
public:
    /// Interface units to world units.
    static constexpr Vector3 k_NGUItoWorldProgressMeterScale{1 / 240.f, 1 / 240.f, 1};
    static constexpr float k_meterZAddition = -1, k_heightAboveTarget = 0.3f;
    using UpdateCallback = Callback<void(Ref<UiProgressBar>, Ref<UiLabel>)>;

    /// The displacement is the panel's height above what it follows. Drawn over the whole board, or between
    /// things and what flies.
    void Init(Ref<Node> positionObject, const std::string& panelPrefab, float verticalDisplacement,
              bool searchForLabel, bool overWorld = true);
    void Init(Ref<Node> positionObject, Ref<Node> panel, float verticalDisplacement, bool searchForLabel,
              bool overWorld = true);
    /// Removes the meter with its panel.
    void DetachProgressBar();
    /// Removes only the meter, and leaves its panel where it is.
    void Detach();

    /// Runs in each frame while the panel exists.
    void CallOnUpdate(UpdateCallback callback) { m_callback = std::move(callback); }
    void ForceUpdate();
    /// Returns whether the panel is now visible.
    bool Toggle();

    /// The button is only there once the player has a camp, unless it is always shown.
    void TryInitSpeedUpButton(Callback<void()> action);
    void SpeedUpButtonClicked() { m_Event_SpeedUpButtonClicked(); }
    /// The speed-up was paid for: removes the button.
    void ActivateSpeedUp();
    bool AlwaysShowSpeedUpBtn = false;

    /// All active meters.
    static const std::vector<Ref<Component_ProgressMeter>>& All();
    /// How far its object still has to move while it swoops to its cell.
    Vector2 WayToCell() const;

    void OnEnable() override;
    void OnDisable() override;
    void Update() override;
    void LateUpdate() override;
    void OnDestroy() override;

    Ref<Node> ProgressBar;
    Ref<UiProgressBar> ProgressBarSlider;
    Ref<UiLabel> OptionalLabel;

private:
    void FollowBusyMode();
    void HideWhileBusy(bool isBusy);
    void HangClear();
    void FadeUnread();

    Ref<Node> m_positionRelativeTo;
    Ref<DrawnObject> m_object;  // the board object that it follows, if any
    float m_verticalDisplacement = 0;
    Vector3 m_lastPosition;
    bool m_isAtRest = false;
    Ref<UiWidget> m_words;  // fades the words; none for a bar alone
    UpdateCallback m_callback;
    Callback<void()> m_Event_SpeedUpButtonClicked;
    Ref<Component_SpeedUpButton> m_speedUpComponent;
};

/// The button on a meter that ends the wait, for a price.
class Component_SpeedUpButton : public Component {
public:
    void Init(Ref<Component_ProgressMeter> meter) { m_progressMeter = meter; }
    void Start() override;
    void Clicked();
    static void Describe(Fields<Component_SpeedUpButton>& fields);

private:
    Ref<Component_ProgressMeter> m_progressMeter;
};
