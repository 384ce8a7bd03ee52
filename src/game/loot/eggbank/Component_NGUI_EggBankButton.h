#pragma once
#include "engine/core/Component.h"
#include "text/IFollowsLanguage.h"

class UiLabel;

/// The way to the egg bank, there as long as it holds an egg. Jewelled eggs fly here.
class Component_NGUI_EggBankButton : public Component, public IFollowsLanguage {
public:
    static constexpr float FullStatusShowTime = 3;  // seconds

    /// Told by the screen.
    void OnLevelReady();
    void OnEggBankUpdated();
    void UpdateStatusLabel();
    void ShowLanguage() override { UpdateStatusLabel(); }
    /// Says for a moment that no more eggs fit.
    void ShowFullStatus();
    void HideFullStatus();
    void Event_Pressed();

    /// Where an egg flies; none in a level without a bank. The button is there from then on.
    Ref<Node> Target();
    /// Where one goes that found no room.
    Ref<Node> BounceOff() const { return BounceOffMarker; }
    static void Describe(Fields<Component_NGUI_EggBankButton>& fields);

private:
    bool m_isInUse = false;  // in this level
    int m_fullStatusCount = 0;
    Ref<UiLabel> StatusLabel;
    Ref<Node> UnopenedEggsIndicator, BounceOffMarker, TapToOpenTip, m_icon;
};
