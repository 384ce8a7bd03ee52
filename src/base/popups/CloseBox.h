#pragma once
#include "engine/core/Component.h"

/// A window's close button, or a bubble that a tap closes. The back key presses that of the uppermost one.
class CloseBox : public Component {
public:
    void OnEnable() override;
    void OnDisable() override;

    /// Whether a window outside this node is open, too.
    static bool IsAnyOpenBeside(const Ref<Node>& window);
    /// Presses the one that a finger can reach. The key does nothing else in this frame then.
    static void HearBackKey();
    /// In this frame, or in so many seconds before it.
    static bool HasTakenBackKey(double seconds = 0);
};
