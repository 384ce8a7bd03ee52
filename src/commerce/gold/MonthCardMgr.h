#pragma once
#include "commerce/gold/DailyPass.h"
#include "engine/core/Map.h"
#include "engine/core/Object.h"
#include "engine/core/Task.h"

/// The player's month cards, as the server told at the sign-in, and those that he bought since. They also make
/// room for more chalices.
class MonthCardMgr : public Object {
public:
    static MonthCardMgr& Ins();

    /// Once, when the products are known.
    void Init();
    /// Counts anew how much room they make.
    void OnCardChanged();
    void NewMonthCardPurchased(const PremiumCurrencyPackDefinition& product);

    /// The gifts of the day, those of the player's own pass included. With `receive` that one only shows when
    /// it has some.
    Task<> ShowMonthCardInfo(bool receive);
    bool HasGemsToCollectToday() const;
    /// None for a card that the player doesn't have.
    const DailyPass* Find(const std::string& cindleId) const;
    DailyPass* Find(const std::string& cindleId);

private:
    void TakeServerData();
    Task<> CheckMC();

    std::vector<DailyPass> cards;
};
