#pragma once
#include "engine/core/Component.h"
#include "engine/core/Static.h"

/// Counts the active components of its kind.
class ModalDialogCounter : public Component {
public:
    static bool AreAnyPopupsShowing() { return Count() > 0; }
    static void Clear() { Count() = 0; }

    void OnEnable() override { ++Count(); }
    void OnDisable() override {
        if (Count() > 0) --Count();  // it may have been cleared
    }

private:
    struct Statics {
        int _numEnabledModals = 0;
    };
    static int& Count() { return Static<Statics>()._numEnabledModals; }
};
