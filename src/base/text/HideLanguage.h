#pragma once
#include "engine/core/Component.h"
#include "engine/core/Node.h"

/// Hides its node from the start, in every language.
class HideCN : public Component {
public:
    void Awake() override { HideSelf(); }
    void HideSelf() { GetNode()->SetActive(false); }
};

/// Hides its node when told to.
class HideEN : public Component {
public:
    void HideSelf() { GetNode()->SetActive(false); }
};
