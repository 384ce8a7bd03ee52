#pragma once
#include "engine/core/Component.h"
#include "engine/text/DateTime.h"

/// Only visible in December.
class ChristmasHat : public Component {
public:
    void Start() override {
        if (DateTime::Now().Month() != 12) GetNode()->SetActive(false);
    }
};
