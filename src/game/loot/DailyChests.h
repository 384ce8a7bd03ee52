#pragma once
#include <string>

#include "data/TableNames.h"
#include "engine/core/Component.h"
#include "engine/core/List.h"
#include "engine/core/Static.h"
#include "engine/text/DateTime.h"

class Component_ProgressMeter;
class SpriteRenderer;

/// A step in the series of camp chests: a row of the table "DailyChests". The first follows the last.
struct DailyChestDefinition {
    int Step = 0;
    ObjectName ChestId;

    static void LoadDailyChestDefinitions();
    /// None if the table is empty.
    static const DailyChestDefinition* GetChestDefinitionAfterDays(int days);
    static void Describe(Fields<DailyChestDefinition>& fields);
};

/// The chest that waits in the camp each day. Missing a day doesn't lose a step.
struct ZoDailyChestsManager {
    static constexpr double dailyChestInterval = 23 * 3600;  // seconds
    struct Statics {
        List<DailyChestDefinition> Definitions;
        DateTime _timeOfLastDailyChest = DateTime::UtcNow().AddDays(-5);
        int _totalDailyFreeChestsReceived = 0;
    };
    static Statics& S() { return Static<Statics>(); }

    static bool IsDailyChestUnlocked() { return GetTimeUntilDailyChestUnlocked() < 0; }
    static double GetTimeUntilDailyChestUnlocked();  // seconds, negative once it is ready
    static float GetFractionOfTimeLeft();            // 0 after a claim, at least 1 when it is ready
    /// Empty if there is none.
    static std::string GetIdOfNextDailyChest();
    /// The chest's template, or empty before its time. Whoever puts it on the board saves both together.
    static std::string TryClaimChest();
    static void FastForwardToNextChest();
    static void Register();
};

/// The plinth in the camp: shows fires, and the chest or the time until the next one.
class ZoDailyChestView : public Component {
public:
    void Start() override;
    void Update() override;
    static void Describe(Fields<ZoDailyChestView>& fields);

private:
    Ref<SpriteRenderer> Chest;
    List<Ref<Node>> FlameLarge, FlameSmall;
    Ref<Component_ProgressMeter> meter;
    std::string m_shownChest;
};
