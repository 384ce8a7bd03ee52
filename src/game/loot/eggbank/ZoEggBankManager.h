#pragma once
#include <string>
#include <vector>

#include "core/app/FablecrestAppConfig.h"
#include "engine/core/Event.h"
#include "engine/core/List.h"
#include "engine/core/Object.h"
#include "engine/core/Ref.h"
#include "engine/core/Shared.h"
#include "engine/core/Static.h"

/// An egg in the bank. Its name is that of a kind: the closed egg, the decision egg, or
/// its revealed contents.
class ZoEggBankItemDefinition : public Object {
public:
    static constexpr const char *InitialEgg = "JeweledEggNormal", *DecisionEgg = "JeweledEggDecision";

    explicit ZoEggBankItemDefinition(std::string name = InitialEgg) : Name(std::move(name)) {}
    std::string Name;

    static bool IsUnopened(const std::string& name) { return name == InitialEgg; }
    static bool IsDecision(const std::string& name) { return name == DecisionEgg; }
};

/// The contents when the bank is opened.
struct ZoRoyalEggBankContents {
    List<std::string> prefabs;
    bool rewardMysteryEgg = false;
};

/// Keeps the jewelled eggs that the player collects, until all are paid for at once.
struct ZoEggBankManager {
    static constexpr int MaxEggs = 6;
    struct Statics {
        List<Shared<ZoEggBankItemDefinition>> CollectedEggs;
        Event<> Updated;
    };
    static Statics& S() { return Static<Statics>(); }

    static FablecrestAppConfig::ZoEggBankVariant GetAbTestVariant() {
        return FablecrestAppConfig::EGG_BANK_DATA();
    }
    static bool IsFeatureActive() { return GetAbTestVariant().isEnabled; }
    static int GetCost();  // in gems

    /// False if it is full.
    static bool AddEgg(bool notifyNow);
    static void ConfirmUpdate() { S().Updated.CallEach("the egg bank"); }
    static void Open(Ref<ZoEggBankItemDefinition> egg, const std::string& name);
    /// Draws the contents of a closed egg. It stays closed if nothing was found.
    static void Reveal(Ref<ZoEggBankItemDefinition> egg);
    /// Empties it. The caller has charged the price, and delivers.
    static ZoRoyalEggBankContents OpenBank();

    static int GetCollectedEggsCount() { return S().CollectedEggs.Count(); }
    static Ref<ZoEggBankItemDefinition> GetEggAt(int index);  // none beyond the end
    static bool IsFull() { return GetCollectedEggsCount() == MaxEggs; }
    static bool HasUnopenedEggs() { return Has(ZoEggBankItemDefinition::InitialEgg); }
    static bool HasDecisionEggs() { return Has(ZoEggBankItemDefinition::DecisionEgg); }
    static int GetRemainingEggCountForMysteryEgg() { return MaxEggs - GetCollectedEggsCount(); }
    static std::string GetRandomEggName();

    static void LoadEggsFromSaveData(const std::vector<std::string>& names);
    static std::vector<std::string> GetEggNames();

private:
    static bool Has(const std::string& name);
};
