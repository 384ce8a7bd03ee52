#pragma once
#include <string>

#include "engine/core/Ptr.h"

class MatchObjectDefinition;
enum class CurrencyID : int;
enum class EnumEconSpendType : int;

/// The events that many parts of the game send.
struct ZoAnalyticsHelper {
    /// How far the start has come.
    static void SendLoadEvent(const std::string& type, int step);
    /// A save went wrong, or would have.
    static void SendSaveEvent(const std::string& type);
    static void SendEconSpendEvent(CurrencyID currency, EnumEconSpendType spendType,
                                   const std::string& levelId, Ptr<MatchObjectDefinition> definition,
                                   int64_t instanceId, int amount, const std::string& objectName = {},
                                   const std::string& objectFamilyId = {});
};
