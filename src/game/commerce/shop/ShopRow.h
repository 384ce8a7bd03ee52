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

/// Something that the camp sells: what the rows of its catalogues have in common. Some rows wait until the
/// player has enough stars; then one tap unlocks them for good.
struct ShopRow {
    std::string SaveID;
    ObjectName PrefabName;
    Ptr<MatchObjectDefinition> ObjectDef;
    CurrencyID CurrencyType{};
    int BaseCost = 0;
    int CostIncrement = 0;  // for what the board has of the category, the more the higher its level
    CategoryID CostIncrementCategory{};
    int StarsToUnlock = 0;
    std::vector<std::string> Tags;
    int order = 0;
    std::optional<float> IconScaleFactor;

    virtual ~ShopRow() = default;
    bool Unlocked() const;
    bool ReadyToUnlock() const;
    bool Locked() const;  // there are too few stars
    virtual int GetCurrentCost() const;

    /// Finds its object; false, reported, for one that the game doesn't know.
    bool Resolve(std::string_view shop);
    static void Describe(Fields<ShopRow>& fields);
};

/// What a page of the shop tells its tab.
struct PageStatus {
    bool IsActive = false;
    int Count = 0;               // of rows that can be bought now
    int ReadyToUnlockCount = 0;  // that wait for their tap
    int StarsToOpen = 0;         // for the first of its locked rows

    void Add(const ShopRow& row, bool isShown = true);
};
