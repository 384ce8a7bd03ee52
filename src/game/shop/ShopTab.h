#pragma once
#include "engine/core/Enum.h"

/// The tabs of the shop, in order.
ENUM(ShopButtonID, None = -1, TimeShop, EggShop, ChestShop, BuildingShop, IapShop, CrmShop, NestShop,
     PremiumNestShop, PremiumShop)

/// What a menu tells the shop's frame about its tab. Menus register theirs.
struct ShopTab {
    ShopButtonID id = ShopButtonID::None;
    void (*recount)() = nullptr;  // if it counts at all: called before the next three
    bool (*isActive)() = nullptr;
    int (*count)() = nullptr;        // how many things can be bought now
    int (*newCount)() = nullptr;     // how many of them are new
    int (*starsToOpen)() = nullptr;  // while inactive: the stars that open it; 0 if stars don't help
    void (*show)() = nullptr;        // shows its content, in the open frame
    void (*hide)() = nullptr;
    bool isPage = true;  // otherwise it opens something over the shop, and is neither selected nor remembered

    /// The analytics' name for its store.
    static const char* StoreType(ShopButtonID id);
    static void Add(const ShopTab& tab);
    /// None for a tab without a menu.
    static const ShopTab* Find(ShopButtonID id);
};
