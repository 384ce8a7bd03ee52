#pragma once
#include "engine/core/Component.h"

/// A window's close button, or a bubble that closes when tapped. The back key presses the topmost one.
class CloseBox : public Component {
public:
    void OnEnable() override;
    void OnDisable() override;

    /// Whether any other window is open outside this node.
    static bool IsAnyOpenBeside(const Ref<Node>& window);
    /// Clicks the one that a finger could reach, unless it appeared too recently for the player to mean it.
    /// Either way, the key then does nothing else in this frame.
    static void HearBackKey();
    /// In this frame, or up to that many seconds before it.
    static bool HasTakenBackKey(double seconds = 0);
};
