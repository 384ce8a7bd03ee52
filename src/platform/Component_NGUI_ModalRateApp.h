#pragma once
#include <string>

/// The pages of apps in the device's store.
struct Component_NGUI_ModalRateApp {
    static void openAPPinMarket(const std::string& appid);
};
