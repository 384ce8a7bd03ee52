#pragma once
#include "commerce/gold/DailyPass.h"
#include "engine/core/Object.h"
#include "engine/core/Static.h"
#include "engine/core/Task.h"

/// The player's month cards: those reported by the server at the sign-in, and those bought since. They also
/// make room for more chalices.
class MonthCardMgr : public Object {
public:
    static constexpr const char* mcIds[] = {"MoonCard_C", "MoonCard_B", "MoonCard_A"};

    static MonthCardMgr& Ins() { return Static<MonthCardMgr>(); }

    /// Call it once the products are known. From then on, cards are removed when they end.
    void Init();
    /// Reads them from the last sign-in; none if nobody is signed in.
    void TakeServerData();
    void NewMonthCardPurchased(const PremiumCurrencyPackDefinition& product);

    /// Shows today's gifts, and collects them. The player's own pass follows; with `receive`,
    /// only if it has gifts too.
    static Task<> ShowMonthCardInfo(bool receive);
    /// Has the server pay the gifts of all cards.
    Task<> Collect();
    bool HasGemsToCollectToday() const;
    /// Whether a card or the player's own pass has gifts.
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
