#pragma once
#include "data/BeingEnums.h"
#include "save/records/RecordCodec.h"
#include "save/records/TimeRecords.h"

// What only some objects need to save: dragons, their homes, caves, levels, cans and farms.

struct SaveData_DrawnObject;

struct SaveData_Monster {
    static constexpr int Format = 3;
    std::string m_homeLevelID, m_currentLevelID;
    records::Boxed<SaveData_DrawnObject> m_carryObject;
    int m_workCapacityLeft = 0;
    std::string m_name;
    MonsterStateID MonsterStatus = MonsterStateID::Idle;
    uint64_t TargetUdid = 0;  // the object that the player sent it to

    bool IsAtHome() const { return !m_homeLevelID.empty() && m_homeLevelID == m_currentLevelID; }
    void SetHomeAndCurrentIDsToBaseCamp();
    void Describe(auto& a) {
        a(m_homeLevelID, {0});
        a(m_currentLevelID, {1});
        a(m_carryObject, {.key = 2, .always = true});
        a(m_workCapacityLeft, {3});
        a(m_name, {.key = 4, .since = 2});
        a(MonsterStatus, {.key = 5, .since = 3});
        a(TargetUdid, {.key = 6, .since = 3});
    }
};

struct SaveData_MonsterHome {
    static constexpr int Format = 1;
    std::vector<uint64_t> m_sleeperGuids, m_relaxerGuids;
    std::optional<SaveData_TimeStamp> m_sleepTimeAppointment;

    void Describe(auto& a) {
        if (a.isTree) {
            std::vector<std::string> sleepers, relaxers;
            if (!a.isReader) sleepers = Texts(m_sleeperGuids), relaxers = Texts(m_relaxerGuids);
            a(sleepers, {0});
            a(relaxers, {1});
            if (a.isReader) {
                m_sleeperGuids = Guids(sleepers, "Failed to import sleeper guid: ");
                m_relaxerGuids = Guids(relaxers, "Failed to import relaxer guid: ");
            }
        } else {
            a(m_sleeperGuids, {0});
            a(m_relaxerGuids, {1});
        }
        a(m_sleepTimeAppointment, {2});
    }

private:
    static std::vector<std::string> Texts(const std::vector<uint64_t>& guids);
    static std::vector<uint64_t> Guids(const std::vector<std::string>& texts, const char* complaint);
};

/// The source of a zomblin.
struct SaveData_EnemyNexus {
    static constexpr int Format = 1;
    std::string m_enemyPrefabName;
    bool m_spawned = false;  // it has appeared

    void Describe(auto& a) {
        a(m_enemyPrefabName, {0});
        a(m_spawned, {1});
    }
};

/// An object that opens a level.
struct SaveData_LevelItem {
    static constexpr int Format = 1;
    int MStatus = 0;
    bool MVisible = false;
    std::optional<SaveData_TimeStamp> MEndTime;
    std::string MLevelID;

    void Describe(auto& a) {
        a(MStatus, {0});
        a(MVisible, {1});
        a(MEndTime, {2});
        a(MLevelID, {3});
    }
};

struct SaveData_Trashcan {
    static constexpr int Format = 1;
    records::Boxed<SaveData_DrawnObject> rubbish;
    int status = 0;
    int64_t completeUnix = 0;  // when its work is done, in Unix seconds

    void Describe(auto& a) {
        a(rubbish, {.key = 0, .always = true});
        a(status, {1});
        a(completeUnix, {2});
    }
};

/// The work of a dragon on a farm.
struct SaveData_WorkerBar {
    static constexpr int Format = 2;
    static constexpr int k_working = 1;
    std::string m_WorkId, m_QuestId;
    int m_WorkStatus = 0;
    int64_t m_EndTime = 0;       // while it is working, in Unix seconds
    uint64_t m_MonsterGuid = 0;  // the dragon that works

    void Describe(auto& a) {
        a(m_WorkId, {0});
        a(m_QuestId, {1});
        bool wasWorking = false;  // old records only had this instead of a status
        a(wasWorking, {.key = 2, .until = 1});
        a(m_WorkStatus, {.key = 5, .since = 2});
        if (a.isReader && wasWorking) m_WorkStatus = k_working;
        if (a.isTree || m_WorkStatus == k_working) {
            a(m_EndTime, {3});
            a(m_MonsterGuid, {4});
        }
    }
};
