#pragma once
#include "engine/core/Event.h"
#include "engine/platform/DeveloperSwitches.h"

/// The link to the companion app on a developer's device, which is asked once, at the start, for switches
/// that change how the game runs. On players' devices all are off.
class AndroidBridage : public Object {
public:
    /// The first call asks the companion.
    static AndroidBridage& Ins();

    /// Runs the action once the companion has answered, which may never happen; at once if it already has.
    void Regist(const Callback<void()>& action);

    bool GetDebugMode() const { return DeveloperSwitches::Get("isDebug"); }
    bool GetTestStuck() const { return DeveloperSwitches::Get("testStuck"); }
    bool GetEventDevelopMode() const { return DeveloperSwitches::Get("testDevelop"); }
    bool GetSkipInitialEvent() const { return DeveloperSwitches::Get("skipInitialEvent"); }
    /// Whether game events are reported to the collector.
    bool GetCollectEvents() const { return DeveloperSwitches::Get("collectEvents"); }
    bool GetIsInReview() const { return DeveloperSwitches::Get("IsInReview"); }
    bool GetUseLanAssetBundle() const { return DeveloperSwitches::Get("UseLanAssetBundle"); }
    bool GetInvalidDB() const { return DeveloperSwitches::Get("InvalidDBFile"); }
    /// Whether the device's network has no films, so that the house's own can be used.
    bool GetDisableDeviceAds() const { return DeveloperSwitches::Get("DisableDeviceAds"); }
    static bool HasClass(const std::string& className) { return DeveloperSwitches::HasClass(className); }
    void SetCfg(std::string_view key, bool enabled) { DeveloperSwitches::Set(key, enabled); }

    /// Opens the policy required by the device's shop, outside the game.
    void ShowPrivate();
    /// Sends a report to test whether reports arrive.
    void EnableFBTest();

    /// Reads the address of a developer's own server from the file "Debug.json" in the player's data folder.
    static void TryLoadDebugInfo();

private:
    Task<> LoadConfig();

    Event<> LoadConfigComplete;
    bool ConfigLoaded = false;
};
