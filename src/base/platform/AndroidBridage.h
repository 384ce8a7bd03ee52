#pragma once
#include "engine/core/Event.h"
#include "engine/platform/DeveloperSwitches.h"

/// The link to the companion on a developer's device, which is asked once, at the start, for switches that
/// change how the game runs. On a player's device all are off.
class AndroidBridage : public Object {
public:
    /// Asks the companion at the first call.
    static AndroidBridage& Ins();

    /// Runs the action once the companion has answered, which it may never do; at once when it has.
    void Regist(const Callback<void()>& action);

    bool GetDebugMode() const { return DeveloperSwitches::Get("isDebug"); }
    bool GetTestStuck() const { return DeveloperSwitches::Get("testStuck"); }
    bool GetEventDevelopMode() const { return DeveloperSwitches::Get("testDevelop"); }
    bool GetSkipInitialEvent() const { return DeveloperSwitches::Get("skipInitialEvent"); }
    /// What happens in the game is told to the collector of events.
    bool GetCollectEvents() const { return DeveloperSwitches::Get("collectEvents"); }
    bool GetIsInReview() const { return DeveloperSwitches::Get("IsInReview"); }
    bool GetUseLanAssetBundle() const { return DeveloperSwitches::Get("UseLanAssetBundle"); }
    bool GetInvalidDB() const { return DeveloperSwitches::Get("InvalidDBFile"); }
    /// The device's network has no films; the house's may come.
    bool GetDisableDeviceAds() const { return DeveloperSwitches::Get("DisableDeviceAds"); }
    static bool HasClass(const std::string& className) { return DeveloperSwitches::HasClass(className); }
    void SetCfg(std::string_view key, bool enabled) { DeveloperSwitches::Set(key, enabled); }

    /// The policy that the device's shop asks for, outside of the game.
    void ShowPrivate();
    /// Sends a report that tells whether reports arrive.
    void EnableFBTest();

    /// Takes the address of a developer's own server from the file "Debug.json" among the player's data.
    static void TryLoadDebugInfo();

private:
    Task<> LoadConfig();

    Event<> LoadConfigComplete;
    bool ConfigLoaded = false;
};
