#pragma once
#include "engine/core/Component.h"

class Component_KeyIndicator;
class DrawnObject;

/// The shape of a key on its keyhole: dark, half transparent and out of reach, with a sign above it.
class Component_KeyObject : public Component {
public:
    Ref<DrawnObject> drawnObject;
    Ref<Component_KeyIndicator> KeyIndicator() const { return keyIndicator; }

    /// Dark and half transparent.
    static void ShowAsShape(Ref<Node> key);
    void MakeDead();
    void MakeAlive();
    // While the key is held over the keyhole.
    void ValidUnlockPending();
    void ValidUnlockPending_Ended();

    void Awake() override;
    void OnDestroy() override;

private:
    void CreateIndicator();

    Ref<Component_KeyIndicator> keyIndicator;
};
