#pragma once
#include "objects/merge/DrawnObject.h"

/// What moves over the board by itself. It never sleeps.
class Being : public DrawnObject {
public:
    void WakeUp() override {}
    void Sleep() override {}
};
