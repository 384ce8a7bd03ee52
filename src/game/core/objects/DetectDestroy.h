#pragma once
#include "engine/core/Callback.h"
#include "engine/core/Component.h"

/// Tells its owner when its node is destroyed.
class DetectDestroy : public Component {
public:
    bool IsDestoryed = false;
    Callback<void()> callback;

    void OnDestroy() override {
        IsDestoryed = true;
        callback();
    }
};
