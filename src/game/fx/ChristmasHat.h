#pragma once
#include "engine/core/Component.h"
#include "engine/text/DateTime.h"

/// Is there in December only.
class ChristmasHat : public Component {
public:
    void Start() override {
        if (DateTime::Now().Month() != 12) GetNode()->SetActive(false);
    }
};
