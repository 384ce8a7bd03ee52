#pragma once
#include "creatures/Being.h"
#include "creatures/MonsterInfo.h"
#include "engine/core/Static.h"
#include "objects/merge/ISavedPart.h"

class MonsterDefinition;

/// A dragon. By itself it decides what to do: fight, build, harvest, rest, stroll. The player can
/// send it anywhere. In the camp each errand costs it a little strength, and once that is used
/// up, it sleeps in a home.
///
/// In a home, or at work on a farm, it isn't an object on the board but a `MonsterInfo`.
class Monster : public Being, public ISavedPart {
public:
    static constexpr int k_maxActiveMonsters = 16;

    /// The dragons of the current area.
    struct Statics {
        List<Ref<Monster>> Monsters;                  // on the board
        List<Ref<Monster>> ActiveMonsters;            // those that are out and about
        Map<uint64_t, MonsterInfo> InActiveMonsters;  // off the board
        // While a save is loaded: which dragon lives in which home, by guid.
        Map<uint64_t, uint64_t> LoadingSleeperToHomeGuidMap, LoadingRelaxerToHomeGuidMap;

    private:
        friend Monster;
        uint64_t LeavingHome = 0;  // the guid of the one being recreated
        bool s_playedUserDirectedFeedbackThisFrame = false;
    };
    static Statics& S() { return SceneStatic<Statics>(); }

    // ---- Life (Monster.cpp) ----
    void Awake() override;
    void Start() override;
    void Update() override;
    void MainInitialization() override;
    using DrawnObject::DestroyDrawnObject;
    void DestroyDrawnObject(DeathReasonID reason) override;
    /// An inactive one goes into a home or to work, and its object is removed.
    void SetActiveState(bool isActive, MonsterStateID stateId);
    /// Brings back one of `InActiveMonsters` at that place; none (logged) if it isn't there.
    static Ref<Monster> ReturnToBoard(uint64_t guid, Vector2 place);
    /// Call it when the camp opens: the player may have left it before the film about their first dragon.
    static void ResumeFirstCelebration();
    void RefreshWorkCapacity(int bonusEnergy);
    void ExitedHome(bool setToWander, Ref<DrawnObject> home);
    void SavePart(SaveData_DrawnObject& record) const override;
    void LoadPart(const SaveData_DrawnObject& record) override;

    std::string FirstName;
    MonsterStateID MonsterState = MonsterStateID::Idle;
    int m_workCapacityLeft = 0;
    std::string m_homeLevelID, m_currentLevelID;
    bool FromHouse = false;  // it has come out of a home: its power is already counted
    uint64_t SavedTargetGuid = 0;
    MonsterStateID SavedMonsterState = MonsterStateID::Idle;  // as it was loaded
    std::optional<Vector3> OverrideMatchingTargetPosition;    // for merges started in the dragon book

    bool HasAHome() const { return !m_homeLevelID.empty(); }
    bool AwayFromHome() const { return HasAHome() && m_homeLevelID != m_currentLevelID; }
    /// Whether it is just arriving from its home, in another level.
    bool JustSummoned() const;

    // ---- What it does next (Monster_Choices.cpp) ----
    void SetToIdle() override;
    void SetToWander() override;
    /// True if it is now free. It keeps what it carries unless it may be forced to drop it.
    bool SetToIdleIfInterruptible(bool allowForceDropOfItem);
    /// For the player, who sends it to bed.
    void ForceSleep();
    /// Includes those that only sit in a home. Returns how many went to sleep.
    static int ForceAllToSleep();
    static bool AnyAwake();
    /// Makes dragons on their way into that home stay outside.
    static void KeepOutOf(Ref<DrawnObject> home);
    /// Focuses the home with the most sleepers, or the better one of equals.
    static void SetHomeFocus();
    /// A dragon too tired for anything else may still build a home, if there is none to sleep in.
    bool HasWorkCapacityFor(const Ref<DrawnObject>& target) const;

    // ---- Its work (Monster_Actions.cpp) ----
    void InitiateAttackOn(Ref<DrawnObject> enemy);
    // The target must be reserved for it.
    void InitiateBuildOnReservedObject(Ref<DrawnObject> target, AutonomyLevelID level) {
        SetOut(target, MonsterStateID::Build, level);
    }
    bool TryFindHarvestTarget_target(Ref<DrawnObject> target, AutonomyLevelID level);
    void CarryAndDrop(Ref<DrawnObject> carryObject) override;
    /// Sets off to work on the land, if no other dragon does. `VezWorkManager` directs it.
    bool SetFarming(Ref<DrawnObject> land);
    void StartFarming();
    void StopFarming();
    bool HasWorkCapacityAvailable() const;

    // ---- The player's orders (Monster_Orders.cpp) ----
    void Select() override;
    void Deselect() override;
    bool IsInASelectableState() const override;
    bool TryClaimForMatch(Ref<DrawnObject> requester) override;
    bool IsMergeableFromDragonBookUI() override;
    std::string GetDescriptionForInfoBar() const override;
    void DroppedOnPotentialActionObject(Ref<DrawnObject> target, bool showFeedback) override;
    void InitiatePlayerDirectedAttackOn(Ref<DrawnObject> target);
    static void TrySendDragonToInteractWithTarget_FromDoubleTap(Ref<DrawnObject> target);
    static void TrySendAttackerToTarget(Ref<DrawnObject> target);
    static void TrySendAllAttackersToTarget(Ref<DrawnObject> enemy);
    static void SendAllAvailableToWorkOn(Ref<DrawnObject> target);
    static Ref<Monster> FindAvailableDragon(Ref<DrawnObject> target, bool includeSelected,
                                            bool includeReservedForMatch, bool includeSuper = true);

    // ---- All dragons (Monster_Registry.cpp) ----
    static int NumMonsters() { return S().Monsters.Count() + S().InActiveMonsters.Count(); }
    /// Whether there are dragons, and all of them are in their homes.
    static bool AllMonstersAlseep();
    static int CountNumInState(MonsterStateID state);
    static bool WouldBoardBeTooFullOfActiveMonstersWithNMore(int n) {
        return S().ActiveMonsters.Count() + n >= k_maxActiveMonsters;
    }
    static int GetTotalWorkCapacity() { return SumOf(&Monster::m_workCapacityInitial); }
    static int GetTotalRemainingWorkCapacity() { return SumOf(&Monster::m_workCapacityLeft); }
    /// The stars earned in the camp, as of its last save.
    static int TryGetCampTotalStars();
    static int GetTotalDragonsDiscovered();
    /// The names of the three strongest, best first; empty for missing ones.
    static std::array<std::string, 3> SetBestDragons();
    /// The player's progress in a chain of dragons.
    static int GetMonsterChainMaxLv(const std::string& chainKey);
    MonsterInfo CreateMonsterInfo() const;
    /// One of that kind, or above it in its chain, preferably one that is out and about.
    static std::optional<MonsterInfo> GetWorkMonsterByVezName(const std::string& name);
    /// All dragons that the player can choose from, lowest first.
    static std::vector<MonsterInfo> GetWorkMonsters(const std::string& name);
    /// The lowest one that is asleep.
    static std::optional<MonsterInfo> GetSleptMonsterInfo(const std::string& name);

private:
    static constexpr float k_chanceOfDragonGreeting = 0.3f, k_userDirectedMoveSpeedMultiplier = 5,
                           k_wanderChanceIfOverDeadTiles = 0.2f,
                           k_relaxChanceWhenBoardTooFullOfMonsters = 0.33f, k_buildChanceForNonBuilder = 0.3f;
    static constexpr int k_maxDragonNameIndex = 279;
    static constexpr RangeF k_idleTimeRange{2.5f, 5.5f}, k_idleTimeRangeJustHarvested{0.5f, 1.5f};

    Ptr<MonsterDefinition> MonsterDef() const;
    bool IsActive() const;
    bool InAHome() const {
        return MonsterState == MonsterStateID::Sleep || MonsterState == MonsterStateID::Relax;
    }
    void BeBorn();
    void Greet();
    void CelebrateFirstDragon();
    std::string NewName() const;
    void AddToItsLevel();
    bool ShouldSaveToLevelFile() const override;

    void UpdateState();
    void Update_Idle();
    void ChooseAction();
    bool TryFight();
    bool TryBuild();
    bool TryHarvest();
    void TakeFillerAction();
    bool TryGoToSleep();
    bool TryBuildBed();
    bool TryGoToRelax();

    void SetOut(Ref<DrawnObject> target, MonsterStateID state, AutonomyLevelID level);
    void InitiateHarvestOnReservedObject(Ref<DrawnObject> target, AutonomyLevelID level) {
        SetOut(target, MonsterStateID::Harvest, level);
    }
    void InitiateWorkOnObject(Ref<DrawnObject> target, AutonomyLevelID level) {
        SetOut(target, MonsterStateID::WorkOn, level);
    }
    bool TryFindHarvestTarget();
    /// Dragons use up strength in the camp only.
    void TryUseAWorkCapacity();
    void Update_Attack();
    void Update_Harvest();
    void Update_Build();
    void Update_WorkOn();
    void Update_GoHome();
    void Update_WaitFarming();
    void BeginHarvest();
    void FinishHarvest();
    void StopAttacking();
    void StopHarvesting();
    void StopBuilding();
    void StopWorkingOn();
    float WorkSpeed(bool isSuperFast) const;
    bool TryFindHarvestTarget_FromList(const List<Ref<DrawnObject>>& objects);
    void JustDroppedCarryItem(Ref<DrawnObject> item, bool wasForcedByPlayerInteraction) override;

    /// Whether it follows the player's order. Dragons without one are asked first.
    bool IsSent() const { return AutonomyLevel == AutonomyLevelID::UserDirected; }
    bool UpdateDragTargetFeedback(Ref<DrawnObject> target) override;
    void PlayUserDirectedFeedback(Ref<DrawnObject> target);
    void ShoutCannotHarvest();
    static void TellThatNobodyIsFree(Ref<DrawnObject> target);

    static int NumConcurrentHarvestersAllowed();
    static bool HarvesterCapHit();
    static bool HarvesterCapForHomeStartHit();
    static bool IsBoardTooFullOfActiveMonsters() { return WouldBoardBeTooFullOfActiveMonstersWithNMore(0); }
    /// A dragon that could work on a land now: preferably one that is out and about, and only as a last
    /// resort one with orders.
    static std::optional<MonsterInfo> GetWorkMonster();
    static int SumOf(int Monster::*field);

    int m_workCapacityInitial = 0;
    DragonIntent m_userCampIntent;
    Timer m_monsterStateDelay{1}, m_workOnTimer{0.5f};
    float m_harvestSecondsLeft = 0, m_harvestTotalSeconds = 0;
    Ref<Component_ProgressMeter> _meter;
    bool _isShoutingCantHarvest = false;
};
