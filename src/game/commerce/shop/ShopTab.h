#pragma once
#include "engine/core/Enum.h"

/// The tabs of the shop, in its order.
ENUM(ShopButtonID, None = -1, TimeShop, EggShop, ChestShop, BuildingShop, IapShop, CrmShop, NestShop,
     PremiumNestShop, PremiumShop)

/// What a menu tells the shop's frame about its tab. Menus add theirs at registration.
struct ShopTab {
    ShopButtonID id = ShopButtonID::None;
    void (*recount)() = nullptr;  // if it counts at all: before it is asked for the next three
    bool (*isActive)() = nullptr;
    int (*count)() = nullptr;        // what can be had there now
    int (*newCount)() = nullptr;     // what wasn't seen yet
    int (*starsToOpen)() = nullptr;  // while it isn't active; 0 where stars don't help
    void (*show)() = nullptr;        // its content, in the open frame
    void (*hide)() = nullptr;
    bool isPage = true;  // others open something over the shop, and are neither chosen nor remembered

    /// What the analytics call its store.
    static const char* StoreType(ShopButtonID id);
    static void Add(const ShopTab& tab);
    /// None for a tab without a menu.
    static const ShopTab* Find(ShopButtonID id);
};
