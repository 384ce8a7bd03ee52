#pragma once
#include <optional>
#include <string>
#include <vector>

#include "data/CurrencyID.h"
#include "data/TableNames.h"
#include "engine/core/Ptr.h"
#include "objects/merge/CategoryID.h"

class MatchObjectDefinition;
template <class T>
class Fields;

/// Something that the camp sells: what the rows of its catalogues have in common. Some need a number of stars
/// first; then one tap unlocks them for good.
struct ShopRow {
    std::string SaveID;
    ObjectName PrefabName;
    Ptr<MatchObjectDefinition> ObjectDef;
    CurrencyID CurrencyType{};
    int BaseCost = 0;
    int CostIncrement = 0;  // per object of the category on the board; higher levels count more
    CategoryID CostIncrementCategory{};
    int StarsToUnlock = 0;
    std::vector<std::string> Tags;
    int order = 0;
    std::optional<float> IconScaleFactor;

    virtual ~ShopRow() = default;
    bool Unlocked() const;
    bool ReadyToUnlock() const;
    bool Locked() const;  // Whether there are too few stars.
    virtual int GetCurrentCost() const;

    /// Finds its object; false if the game doesn't know it.
    bool Resolve(std::string_view shop);
    static void Describe(Fields<ShopRow>& fields);
};

/// What a shop page tells its tab.
struct PageStatus {
    bool IsActive = false;
    int Count = 0;               // rows that can be bought now
    int ReadyToUnlockCount = 0;  // rows that need a tap to unlock
    int StarsToOpen = 0;         // needed for the first locked row

    void Add(const ShopRow& row, bool isShown = true);
};
