#pragma once
#include "engine/core/Component.h"
#include "text/IFollowsLanguage.h"

class UiLabel;

/// Opens the egg bank; shown while that holds an egg. Jewelled eggs fly here.
class Component_NGUI_EggBankButton : public Component, public IFollowsLanguage {
public:
    static constexpr float FullStatusShowTime = 3;  // seconds

    /// Called by the screen.
    void OnLevelReady();
    void OnEggBankUpdated();
    void UpdateStatusLabel();
    void ShowLanguage() override { UpdateStatusLabel(); }
    /// Shows briefly that no more eggs fit.
    void ShowFullStatus();
    void HideFullStatus();
    void Event_Pressed();

    /// Where eggs fly to; none in a level without a bank. Makes the button appear.
    Ref<Node> Target();
    /// Where an egg without room bounces to.
    Ref<Node> BounceOff() const { return BounceOffMarker; }
    static void Describe(Fields<Component_NGUI_EggBankButton>& fields);

private:
    bool m_isInUse = false;  // used in this level
    int m_fullStatusCount = 0;
    Ref<UiLabel> StatusLabel;
    Ref<Node> UnopenedEggsIndicator, BounceOffMarker, TapToOpenTip, m_icon;
};
