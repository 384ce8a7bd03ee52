#pragma once
#include <string>
#include <vector>

#include "engine/ui/UiSprite.h"
#include "popups/Component_NGUI_ModalDialog_ThreeButton.h"

/// Asks for one to five stars. Players who give three or more are sent to the game's page in the store.
class Component_NGUI_ModalRateApp : public Component_NGUI_ModalDialog_ThreeButton {
public:
    static void ShowPopup();
    /// Opens an app's page in the device's store.
    static void openAPPinMarket(const std::string& appid);

    void Awake() override;
    void RatePressed();
    static void Describe(Fields<Component_NGUI_ModalRateApp>& fields);

private:
    void StarPressed(int star);  // 0 is the first

    std::vector<Ref<UiSprite>> m_stars;
    Ptr<Sprite> m_full, m_empty;
    int m_chosen = -1;
};
