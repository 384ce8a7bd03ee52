#pragma once
#include <string>

/// The store for what players elsewhere pay for. Here nothing costs money: what is asked for is
/// delivered, though some things only once in a while.
struct Billing {
    static std::string LocalizedCost(const std::string& storeId);
    static void TryMakePurchase(const std::string& storeId);
    /// Who hands out products of these store ids. Called at registration; stays for the process.
    static void AddDelivery(std::string storeIdPrefix, void (*deliver)(const std::string& storeId));
};
