#pragma once
#include <string>
#include <vector>

#include "data/TableNames.h"
#include "engine/core/Enum.h"
#include "engine/core/Fields.h"
#include "engine/core/Map.h"
#include "engine/core/Ptr.h"
#include "engine/core/Static.h"

/// Kinds of scenes, as flags: a set of them tells where something works.
enum class EnumScene : int { Home = 1, Event = 2, Challenge = 4, Level = 8, World = 65536 };
constexpr bool IsIn(EnumScene scene, int scenes) {
    return (int(scene) & ~scenes) == 0;
}

/// A feature of the pool: a row of the table.
struct MagicAction {
    /// By their names in the table. Each is provided by the part of the game that knows the answer.
    static Map<std::string, bool (*)()>& Checks() {
        static auto* checks = new Map<std::string, bool (*)()>;
        return *checks;
    }

    std::string Id;
    int ActiveScene = 0, StartScene = 0, StopScene = 0;  // sets of `EnumScene`
    std::vector<std::string> Levels;                     // the durations on offer, in seconds
    TermName DesTitle, DesInfo;
    bool ShowEndPanel = false;
    int VezPowerRequired = 0;
    std::vector<std::string> UnlockRequired;  // a check, then the term for what is missing

    int ShortestSeconds() const;
    int LongestSeconds() const;
    uint8_t IdByte() const;  // its bit among the unlocked ones
    /// For a camp with that power: empty if it is unlocked, otherwise why not.
    std::string ReasonClosed(int vezPower) const;
    static void Describe(Fields<MagicAction>& fields);
};

/// How much magic the pool holds at a level, and how to deepen it.
struct MagicPoolDefinition {
    struct Statics {
        Map<int, MagicPoolDefinition> Pools;  // by level
        Map<std::string, MagicAction> Actions;
        int MinVezPower = -1;  // the camp's power needed to use the pool at all
    };
    static Statics& S() { return Static<Statics>(); }
    static void Load();
    static Ptr<const MagicAction> FindAction(const std::string& id) { return S().Actions.Find(id); }
    static void Describe(Fields<MagicPoolDefinition>& fields);

    int ID = 0;
    int PoolLimit = 0, ChargeTimeByAds = 0, ChargeTimeBySilver = 0;  // seconds
    float LevelUpCost = 0;
    bool UseGoldLeaves = false;  // paid for with gems, otherwise in the store
};
