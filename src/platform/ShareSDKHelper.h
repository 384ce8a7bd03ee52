#pragma once

/// The device's SDK for signing in with other networks and sharing with them. The game asks it for neither.
struct ShareSDKHelper {
    /// The SDK does nothing before it has heard that its privacy policy was accepted.
    static void SubmitPolicyGrantResult();
};
