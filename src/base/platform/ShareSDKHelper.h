#pragma once

/// The device's SDK for signing in with other networks and sharing with them. The game asks it for neither,
/// but hears what it has to say.
struct ShareSDKHelper {
    static void Start();
    /// The SDK does nothing before it has heard that its privacy policy was accepted.
    static void SubmitPolicyGrantResult();
};
