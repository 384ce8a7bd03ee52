#pragma once
#include "creatures/Being.h"
#include "creatures/MonsterInfo.h"
#include "engine/core/Static.h"
#include "objects/merge/ISavedPart.h"

class MonsterDefinition;

/// A dragon. Left alone it chooses what to do: it fights, builds, harvests, rests, strolls. The player can
/// send it anywhere. In the camp each errand costs it a little of its strength, and without any it sleeps in
/// a home.
///
/// In a home, or at work on a farm, it is no object of the board but a `MonsterInfo`.
class Monster : public Being, public ISavedPart {
public:
    static constexpr float k_chanceOfDragonGreeting = 0.3f, k_userDirectedMoveSpeedMultiplier = 5,
                           k_wanderChanceIfOverDeadTiles = 0.2f,
                           k_relaxChanceWhenBoardTooFullOfMonsters = 0.33f, k_buildChanceForNonBuilder = 0.3f;
    static constexpr int k_maxDragonNameIndex = 279, k_maxActiveMonsters = 16;
    static constexpr RangeF k_idleTimeRange{2.5f, 5.5f}, k_idleTimeRangeJustHarvested{0.5f, 1.5f};

    /// The dragons of the present area.
    struct Statics {
        List<Ref<Monster>> Monsters;                  // on the board
        List<Ref<Monster>> ActiveMonsters;            // those of them that are out and about
        Map<uint64_t, MonsterInfo> InActiveMonsters;  // off the board
        // Who lives in which home, by guids, while a save is loaded.
        Map<uint64_t, uint64_t> LoadingSleeperToHomeGuidMap, LoadingRelaxerToHomeGuidMap;
        uint64_t LeavingHome = 0;  // the guid of the one that is being made again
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
    /// Off the board it goes into a home or to work, and its object is gone.
    void SetActiveState(bool isActive, MonsterStateID stateId);
    /// One of `InActiveMonsters` comes out at that place; none, logged, when it isn't there.
    static Ref<Monster> ReturnToBoard(uint64_t guid, Vector2 place);
    void RefreshWorkCapacity(int bonusEnergy);
    void ExitedHome(bool setToWander, Ref<DrawnObject> home);
    void SavePart(SaveData_DrawnObject& record) const override;
    void LoadPart(const SaveData_DrawnObject& record) override;
    bool ShouldSaveToLevelFile() const override;

    std::string FirstName;
    MonsterStateID MonsterState = MonsterStateID::Idle;
    int m_workCapacityLeft = 0, m_workCapacityInitial = 0;
    std::string m_homeLevelID, m_currentLevelID;
    bool FromHouse = false;  // it comes back out: its power was counted before
    uint64_t SavedTargetGuid = 0;
    MonsterStateID SavedMonsterState = MonsterStateID::Idle;  // as it was loaded
    std::optional<Vector3> OverrideMatchingTargetPosition;    // for merges that begin in the dragon book

    Ptr<MonsterDefinition> MonsterDef() const;
    bool IsActive() const;
    bool InAHome() const {
        return MonsterState == MonsterStateID::Sleep || MonsterState == MonsterStateID::Relax;
    }
    bool HasAHome() const { return !m_homeLevelID.empty(); }
    bool AwayFromHome() const { return HasAHome() && m_homeLevelID != m_currentLevelID; }
    /// It comes from its home right now, into a level elsewhere.
    bool JustSummoned() const;

    // ---- What it does next (Monster_Choices.cpp) ----
    void SetToIdle() override;
    void SetToWander() override;
    /// True when it is free now. It keeps what it carries unless it may be made to drop it.
    bool SetToIdleIfInterruptible(bool allowForceDropOfItem);
    /// The player sends it to bed.
    void ForceSleep();
    /// All of them, also those who only sit in a home. Answers how many that were.
    static int ForceAllToSleep();
    static bool AnyAwake();
    /// Those on their way into that home stay outside.
    static void KeepOutOf(Ref<DrawnObject> home);
    /// The home with the most sleepers gets the focus, of equal ones the better one.
    static void SetHomeFocus();
    /// Who is too tired for anything else builds a home where nobody has a bed.
    bool HasWorkCapacityFor(const Ref<DrawnObject>& target) const;

    // ---- Its work (Monster_Actions.cpp) ----
    void InitiateAttackOn(Ref<DrawnObject> enemy);
    // On a target that was reserved for it.
    void InitiateBuildOnReservedObject(Ref<DrawnObject> target, AutonomyLevelID level) {
        SetOut(target, MonsterStateID::Build, level);
    }
    void InitiateHarvestOnReservedObject(Ref<DrawnObject> target, AutonomyLevelID level) {
        SetOut(target, MonsterStateID::Harvest, level);
    }
    void InitiateWorkOnObject(Ref<DrawnObject> target, AutonomyLevelID level) {
        SetOut(target, MonsterStateID::WorkOn, level);
    }
    bool TryFindHarvestTarget();
    bool TryFindHarvestTarget_target(Ref<DrawnObject> target, AutonomyLevelID level);
    void CarryAndDrop(Ref<DrawnObject> carryObject) override;
    void JustDroppedCarryItem(Ref<DrawnObject> item, bool wasForcedByPlayerInteraction) override;
    /// Sets off to work on the land, if nobody else does. `VezWorkManager` leads it.
    bool SetFarming(Ref<DrawnObject> land);
    void StartFarming();
    void StopFarming();
    /// In the camp strength is used up; elsewhere dragons never tire.
    void TryUseAWorkCapacity();
    bool HasWorkCapacityAvailable() const;

    // ---- The player's orders (Monster_Orders.cpp) ----
    /// It does what the player told it. Others are asked first.
    bool IsSent() const { return AutonomyLevel == AutonomyLevelID::UserDirected; }
    void Select() override;
    void Deselect() override;
    bool IsInASelectableState() const override;
    bool TryClaimForMatch(Ref<DrawnObject> requester) override;
    bool IsMergeableFromDragonBookUI() override;
    std::string GetDescriptionForInfoBar() const override;
    bool UpdateDragTargetFeedback(Ref<DrawnObject> target) override;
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
    /// There are dragons, and all of them are in their homes.
    static bool AllMonstersAlseep();
    static int CountNumInState(MonsterStateID state);
    static int NumConcurrentHarvestersAllowed();
    static bool HarvesterCapHit();
    static bool HarvesterCapForHomeStartHit();
    static bool IsBoardTooFullOfActiveMonsters() { return WouldBoardBeTooFullOfActiveMonstersWithNMore(0); }
    static bool WouldBoardBeTooFullOfActiveMonstersWithNMore(int n) {
        return S().ActiveMonsters.Count() + n >= k_maxActiveMonsters;
    }
    static int GetTotalWorkCapacity() { return SumOf(&Monster::m_workCapacityInitial); }
    static int GetTotalRemainingWorkCapacity() { return SumOf(&Monster::m_workCapacityLeft); }
    /// Earned in the camp, when it was last saved.
    static int TryGetCampTotalStars();
    static int GetTotalDragonsDiscovered();
    /// The names of the three strongest, the best first; empty for those that are missing.
    static std::array<std::string, 3> SetBestDragons();
    /// How far the player has come in a chain of dragons.
    static int GetMonsterChainMaxLv(const std::string& chainKey);
    MonsterInfo CreateMonsterInfo() const;
    /// Who could work on a land now: any dragon, if possible one that is out and about, and last one that is
    /// sent.
    static std::optional<MonsterInfo> GetWorkMonster();
    /// The same of that kind, or above it in its chain: the lowest.
    static std::optional<MonsterInfo> GetWorkMonsterByVezName(const std::string& name);
    /// All of whom the player can choose one, the lowest first.
    static std::vector<MonsterInfo> GetWorkMonsters(const std::string& name);
    /// The same of those who sleep.
    static std::optional<MonsterInfo> GetSleptMonsterInfo(const std::string& name);

private:
    void BeBorn();
    void Greet();
    void CelebrateFirstDragon();
    std::string NewName() const;
    void AddToItsLevel();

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

    void PlayUserDirectedFeedback(Ref<DrawnObject> target);
    void ShoutCannotHarvest();
    static void TellThatNobodyIsFree(Ref<DrawnObject> target);
    static int SumOf(int Monster::*field);

    DragonIntent m_userCampIntent;
    Timer m_monsterStateDelay{1}, m_workOnTimer{0.5f};
    float m_harvestSecondsLeft = 0, m_harvestTotalSeconds = 0;
    Ref<Component_ProgressMeter> _meter;
    bool _isShoutingCantHarvest = false;
};
