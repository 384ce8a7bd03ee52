#pragma once
#include "engine/core/Component.h"

/// The row of the settings that requests purchases which never arrived.
class RestorePurchases : public Component {
public:
    /// Asks first, and tells the player whether the store has answered.
    void Event_RestorePurchasesButtonPressed();
    static void Describe(Fields<RestorePurchases>& fields);
};
