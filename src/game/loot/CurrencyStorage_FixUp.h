#pragma once
#include "engine/core/Component.h"
#include "foundation/Timer.h"

enum class CategoryID : int;
enum class CurrencyID : int;

/// Makes sure that the player's stores hold at least as much as the camp's storage buildings allow.
class CurrencyStorage_FixUp : public Component {
public:
    void Start() override;
    void Update() override;
    static void CheckCoinStorageForType(CategoryID storageBuildingCategory, CurrencyID currencyID);
    static void CheckStorage();

private:
    Timer m_secondsBetweenChecks{300};
    bool forceFix = false;  // this player's stores were never checked
};
