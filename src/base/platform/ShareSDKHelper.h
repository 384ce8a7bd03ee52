#pragma once

/// The device's SDK for signing in with and sharing to other networks. The game uses it for
/// neither, but listens to it.
struct ShareSDKHelper {
    static void Start();
    /// The SDK does nothing until it is told that its privacy policy was accepted.
    static void SubmitPolicyGrantResult();
};
