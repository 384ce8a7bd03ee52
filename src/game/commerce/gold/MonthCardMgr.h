#pragma once
#include "commerce/gold/DailyPass.h"
#include "engine/core/Object.h"
#include "engine/core/Static.h"
#include "engine/core/Task.h"

/// The player's month cards, as the server told at the sign-in, and those that he bought since. They also
/// make room for more chalices.
class MonthCardMgr : public Object {
public:
    static constexpr const char* mcIds[] = {"MoonCard_C", "MoonCard_B", "MoonCard_A"};

    static MonthCardMgr& Ins() { return Static<MonthCardMgr>(); }

    /// Once, when the products are known. From then on cards go when they end.
    void Init();
    /// Those of the last sign-in; none while nobody is signed in.
    void TakeServerData();
    void NewMonthCardPurchased(const PremiumCurrencyPackDefinition& product);

    /// Shows the gifts of the day, and fetches them. After the cards comes the player's own pass; with
    /// `receive` only when it has some, too.
    static Task<> ShowMonthCardInfo(bool receive);
    /// The server pays what is due, on all cards.
    Task<> Collect();
    bool HasGemsToCollectToday() const;
    /// On the cards or the player's own pass.
    static bool AreThereGifts();
    /// None for a card that the player doesn't have.
    const DailyPass* Find(const std::string& cindleId) const;
    bool HasCards() const { return !cards.empty(); }

private:
    void OnCardChanged();
    void DropEnded();
    Task<> CheckMC();

    std::vector<DailyPass> cards;
};
