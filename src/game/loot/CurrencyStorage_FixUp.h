#pragma once
#include "engine/core/Component.h"
#include "foundation/Timer.h"

enum class CategoryID : int;
enum class CurrencyID : int;

/// Sees to it that the player's stores hold as much as the storage buildings of his camp say. They may hold
/// more.
class CurrencyStorage_FixUp : public Component {
public:
    void Start() override;
    void Update() override;
    static void CheckCoinStorageForType(CategoryID storageBuildingCategory, CurrencyID currencyID);
    static void CheckStorage();

private:
    Timer m_secondsBetweenChecks{300};
    bool forceFix = false;  // this player's were never checked
};
