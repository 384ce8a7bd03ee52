#pragma once
#include <string>

#include "engine/core/Text.h"
#include "save/records/ObjectPartRecords.h"
#include "save/records/RecordCodec.h"
#include "save/records/TimeRecords.h"

// How the objects on a board are saved, with their contents.

struct SaveData_Constructible {
    static constexpr int Format = 3;
    std::string m_targetPrefabName;  // what the building site becomes
    SaveData_Timer m_timeLeft;
    int m_speedUpCost = 0;
    std::optional<std::string> m_vezId, m_questId, m_fogId, m_workId;

    void Describe(auto& a) {
        a(m_targetPrefabName, {0});
        a(m_timeLeft, {1});
        a(m_speedUpCost, {2});
        a(m_vezId, {.key = 3, .since = 2});
        a(m_questId, {.key = 4, .since = 2});
        a(m_fogId, {.key = 5, .since = 2, .always = true});
        a(m_workId, {.key = 6, .since = 3});
    }
};

struct SaveData_ObjectLabelComponent {
    static constexpr int Format = 1;
    std::string m_labelText;

    void Describe(auto& a) { a(m_labelText, {0}); }
};

struct SaveData_LootBundle {
    static constexpr int Format = 3;
    std::vector<std::string> m_lootPrefabNames;
    std::vector<SaveData_DrawnObject> m_instanceLoot;  // objects with their state
    bool m_sorted = false;

    void Describe(auto& a);
};

/// How an object came into the camp.
ENUM(BringHomeType, None, Level, EventCurrencyReward, EventFinalReward, EventBringHomeItem, Purchase)

struct SaveData_DrawnObject {
    static constexpr int Format = 20;

    uint64_t m_guid = 0;
    std::string m_prefabName;
    int m_version = 0;  // version of its definition when it was saved
    bool m_exists_position = false;
    Vector3 m_position;
    int m_widthInTiles = 0, m_heightInTiles = 0;
    bool m_requiresCellPlacement = false;

    // Taps, harvest and time
    bool m_exists_tapsLeft = false;
    int m_tapsLeft = 0, m_startingTaps = 0;
    bool m_onTapCostPaid = false;
    bool m_exists_tapRechargeTimer = false;
    SaveData_Timer m_tapRechargeTimer;
    int64_t m_nextTapRechargeStamp = 0;  // unix seconds
    bool m_exists_harvestCharges = false;
    int m_harvestChargesLeft = 0, m_startingHarvestCharges = 0;
    bool m_exists_deathTimer = false;
    SaveData_Timer m_deathTimerData;
    int m_adsLeftCount = 0;
    int64_t m_adsRefreshTime = 0;
    bool TapBehaviorSuccess = true;  // otherwise some loot of the last tap is still owed
    int TapLootLeftToDrop = 0;

    // Contents
    bool m_exists_constructible = false;
    SaveData_Constructible m_constructibleData;
    bool m_exists_customLootBundle = false;
    SaveData_LootBundle m_customLootData;
    bool m_exists_objectLabelComponent = false;
    SaveData_ObjectLabelComponent m_objectLabelComponent;
    bool m_exists_spawnChargesLeft = false;
    int m_spawnChargesLeft = 0;
    bool m_exists_dynamicStrength = false;
    float m_dynamicStrength = 0;
    bool m_exists_alarmBonus = false;
    std::string m_alarmBonusId;
    int64_t m_alarmBonusStartingTime = 0;
    bool m_existsJackpot = false;
    std::vector<int> m_jackpotIndex;
    records::Boxed<SaveData_Monster> m_monsterData;
    records::Boxed<SaveData_EnemyNexus> m_enemyNexus;
    records::Boxed<SaveData_MonsterHome> m_monsterHomeComponent;
    records::Boxed<SaveData_LevelItem> MLevelItem;
    records::Boxed<SaveData_Trashcan> m_TrashcanInfo;
    records::Boxed<SaveData_WorkerBar> m_WorkBarData;

    // The rest
    float m_hp = 0;
    bool m_isBeingCarried = false, m_wasDeadWhenSaved = false;
    BringHomeType m_bringHomeType = BringHomeType::Level;
    int64_t m_giftItemId = 0;
    bool Inactivation = false, m_deathLootCreated = false, m_lockMode = false;

    /// Its key among the objects of a level.
    std::string LocalId() const { return std::to_string(m_guid); }
    bool IsNone() const { return m_prefabName.empty(); }
    void Describe(auto& a);
};

void SaveData_LootBundle::Describe(auto& a) {
    a(m_lootPrefabNames, {.key = 0, .marked = true});
    if (a.isReader)
        for (std::string& name : m_lootPrefabNames) name = std::string(Trimmed(name));
    a(m_instanceLoot, {.key = 1, .since = 2});
    a(m_sorted, {.key = 2, .since = 3});
}

void SaveData_DrawnObject::Describe(auto& a) {
    constexpr int none = Saved::k_notInTree;
    a(m_guid, {.key = 0, .asText = true});
    a(m_prefabName, {1});
    a.When(m_exists_position, {2}, [&] { a(m_position, {2}); });
    a.When(m_exists_tapsLeft, {3}, [&] {
        a(m_tapsLeft, {3});
        a(m_startingTaps, {4});
    });
    a.When(m_exists_tapRechargeTimer, {6}, [&] { a(m_tapRechargeTimer, {6}); });
    a(m_onTapCostPaid, {5});
    a.When(m_exists_harvestCharges, {7}, [&] {
        a(m_harvestChargesLeft, {7});
        a(m_startingHarvestCharges, {8});
    });
    a.When(m_exists_deathTimer, {9}, [&] { a(m_deathTimerData, {9}); });
    a.When(m_exists_constructible, {10}, [&] { a(m_constructibleData, {10}); });
    a.When(m_exists_customLootBundle, {11}, [&] { a(m_customLootData, {11}); });
    a.When(m_exists_spawnChargesLeft, {12}, [&] { a(m_spawnChargesLeft, {12}); });
    a.When(m_exists_objectLabelComponent, {14}, [&] { a(m_objectLabelComponent, {14}); });
    a(m_monsterData, {15});
    std::optional<std::vector<std::string>> dropped;
    a(dropped, {.key = none, .until = 2, .marked = true});
    a(m_enemyNexus, {16});
    a(m_hp, {18});
    a.When(m_exists_dynamicStrength, {13}, [&] { a(m_dynamicStrength, {13}); });
    a(m_monsterHomeComponent, {17});
    a(m_isBeingCarried, {19});
    a(m_wasDeadWhenSaved, {.key = 20, .since = 2});
    a.When(m_exists_alarmBonus, {.key = 21, .since = 4}, [&] {
        a(m_alarmBonusId, {.key = 21, .since = 4});
        a(m_alarmBonusStartingTime, {.key = 22, .since = 4, .asText = true});
        if (a.isReader && a.isTree && m_alarmBonusStartingTime < 0) m_alarmBonusStartingTime = 0;
    });
    a(m_widthInTiles, {.key = 23, .since = 5});
    a(m_heightInTiles, {.key = 24, .since = 5});
    a(m_requiresCellPlacement, {.key = 25, .since = 5});
    a(m_adsLeftCount, {.key = 26, .since = 6});
    a(m_adsRefreshTime, {.key = 27, .since = 6});

    // At first a flag, then a flag and a text, now one of the types.
    bool isEventItem = false;
    a(isEventItem, {.key = none, .since = 7, .until = 13});
    uint8_t type = uint8_t(isEventItem ? BringHomeType::EventBringHomeItem : m_bringHomeType);
    a(type, {.key = 35, .since = 14, .orZero = true});

    a(MLevelItem, {.key = 29, .since = 8});
    a(m_version, {.key = 30, .since = 9});
    std::string finalReward;
    a(finalReward, {.key = none, .since = 10, .until = 13});
    if (a.isReader)
        m_bringHomeType = finalReward.empty() ? BringHomeType(type) : BringHomeType::EventFinalReward;
    a(m_nextTapRechargeStamp, {.key = 32, .since = 11});
    a(m_giftItemId, {.key = 33, .since = 12});
    a(m_TrashcanInfo, {.key = 34, .since = 13, .always = true});
    a(m_WorkBarData, {.key = 37, .since = 15, .flag = 36});
    a(TapBehaviorSuccess, {.key = 38, .since = 16});
    a(TapLootLeftToDrop, {.key = 39, .since = 16});
    if (a.isReader && a.isTree && TapBehaviorSuccess) TapLootLeftToDrop = 0;
    a(Inactivation, {.key = 40, .since = 17});
    a(m_existsJackpot, {.key = 41, .since = 18});
    if (m_existsJackpot) a(m_jackpotIndex, {.key = 42, .since = 18});
    a(m_deathLootCreated, {.key = 43, .since = 19});
    a(m_lockMode, {.key = 44, .since = 20});
}
