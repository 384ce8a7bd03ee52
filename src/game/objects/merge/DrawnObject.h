#pragma once
#include <memory>
#include <optional>
#include <vector>

#include "board/grid/MetaCell.h"
#include "engine/core/Component.h"
#include "engine/core/Event.h"
#include "engine/core/Observable.h"
#include "engine/core/Task.h"
#include "foundation/TimeStamp.h"
#include "foundation/Timer.h"
#include "foundation/UberDictionary.h"
#include "objects/merge/CategoryID.h"
#include "objects/merge/ObjectEnums.h"

class Being;
class Component_BaseAnimTween;
class Component_Constructible;
class Component_DragMomentum;
class Component_FilledWithDeath;
class Component_LevelMeter;
class Component_MonsterHome;
class Component_NGUI_DrawnObjectIcon;
class Component_ObjectContainer;
class Component_ObjectLabel;
class Component_ProgressMeter;
class Component_ProjectileLauncher;
class Component_Spawner;
class Component_VezWorkerBar;
class Enemy;
class Level;
class LootBundle;
class LootTable;
class Monster;
class Renderer;
class SoundClip;
class TapsLeft_Visualizer;
class WorkableOn;
enum class AutonomyLevelID : int;
enum class BringHomeType : int;
enum class MaskInteraction : int;
enum class SortOrderTransferTypeID : int;
struct LootAdsDefinition;
struct SaveData_DrawnObject;

/// How menus show an object.
struct IconOptions {
    Ref<Component_NGUI_DrawnObjectIcon> container;
    RenderQueueModifierID renderQueueModifier{};
    SortOrderTransferTypeID sortOrderRemapType{};
    bool anchorToBottomOfBounds = false, removeParticleSystems = false, changeSortingLayer = false;
    std::string sortingLayer = "Default";
    MaskInteraction mask{};
};

/// Everything that stands on the board: things, buildings, eggs, loot orbs, fog, dragons and zomblins; and
/// the copies of them that menus show.
///
/// Three nodes carry it: the root, whose place is the object's place on the board and whose z is its depth;
/// below it "PosAnimTarget", which motions move; and below that the node with this component, its sprites and
/// its collider. One class, with a source file for each concern: see its private part.
class DrawnObject : public Component {
public:
    DrawnObject();
    ~DrawnObject() override;

    // ---- What it is ----
    static constexpr uint64_t k_NO_GUID = 0;
    uint64_t Guid() const { return m_guid; }  // unique among the objects on the board
    Ptr<MatchObjectDefinition> Definition;
    Ptr<MatchObjectDefinition> OriginalDefinition;  // differs only while its template is missing
    std::string PrefabName;                         // as saved, or that of the object that it stands in for
    bool IsTemporary = false;                       // stands in for a missing template
    bool IsIcon = false;                            // a copy for display only
    bool HasCategory(CategoryID category) const;
    Ref<Being> AsBeing() const;
    Ref<Monster> AsMonster() const;
    Ref<Enemy> AsEnemy() const;
    virtual std::string ToString() const;  // "Flower_1_Root_42"
    virtual int CompareTo(const DrawnObject& other) const;

    // ---- Making one ----
    /// An object for the board, the interface or a menu; the caller places it. "LEVEL_EGG" stands for an egg
    /// of the level. None (logged) if it can't be made.
    static Ref<DrawnObject> Create(const std::string& prefabName, CreateReason reason);
    /// It appears there and swoops to the nearest free place. If there is no room, it goes into the given
    /// loot orb, or into a new one. Returns the object or its orb.
    static Ref<DrawnObject> CreateAtPointAndSwoopToFreeCell(const std::string& prefabName, Vector2 point,
                                                            CreateReason reason,
                                                            Ref<DrawnObject> lootOrb = {});
    struct FreeCellOptions {
        std::string particlesPrefab;
        float particleZPush = -0.5f;
        bool shakeCameraVerticalImpact = false;
        bool allowLootOrb = true, forceLootOrb = false;
        std::optional<Vector2> searchCenter;  // defaults to the middle of the screen
        CreateReason reason = CreateReason::Default;
    };
    /// Puts it on the free place nearest to the middle of the screen, or into a loot orb.
    static Ref<DrawnObject> CreateInFreeCell(const std::string& prefabName, const FreeCellOptions& options);
    /// Everything that the group gives, in one large loot orb.
    static void CreateAtPointAndSwoopToFreeCell(const LootAdsDefinition& group, Vector2 point);
    /// A container that holds one thing.
    static Ref<DrawnObject> CreateAndSwoopAndSetCustomLootBundle(const std::string& prefabName, Vector2 point,
                                                                 const std::string& loot,
                                                                 const FreeCellOptions& options);
    /// An egg of the current level; in the camp a chest instead, a better one for strong camps.
    static Ptr<MatchObjectDefinition> ChooseLevelEgg();
    /// The object as it was saved; a stand-in or a loot orb if the game no longer knows its kind.
    static Ref<DrawnObject> LoadFromSave_Entity(const SaveData_DrawnObject& record,
                                                bool droppedFromInstanceLoot = false);
    /// A copy that fills a widget. Reuses the existing one if it shows the same.
    static Ref<DrawnObject> CreateIcon_ForNGUI(const std::string& prefabName, const IconOptions& options);
    /// A copy for the world's own signs.
    static Ref<DrawnObject> CreateIcon_ForInWorld(const std::string& prefabName);
    void DestroyDrawnObject_UI_Icon();
    // Call it right after `Create`, for display copies and for a key's shape on its keyhole.
    void InitAsKeyhole() { SetMatchState(MatchStateID::Keyhole); }
    void InitAsDrawOnly();

    // ---- All objects ----
    using DrawnObjectHandler = Event<Ref<DrawnObject>>;
    struct Statics {
        uint64_t s_guidCounter = 1;  // the next guid; stored in the player's save

        DrawnObjectHandler OnMergeStart;         // an object enters a merge, as leader or partner
        DrawnObjectHandler OnBecomeAlive;        // its land was healed
        DrawnObjectHandler OnObjectSpawn;        // it is ready to play
        DrawnObjectHandler OnObjectDestroy;      // it is about to be removed; nothing is undone yet
        DrawnObjectHandler OnMayBeTakenChanged;  // it became locked, busy or an ornament, or no longer is

        DragonPowerHeadlineStyleID DragonPowerHeadlineStyle = DragonPowerHeadlineStyleID::OverallDelta;
        bool m_hideOrbs = false;  // hides loot orbs in the camp, by the player's choice

    private:
        friend DrawnObject;
        uint64_t s_highestGuidFound = 0;  // of all loaded objects
    };
    /// What is on the board. Each scene starts empty.
    struct OnBoard {
        // Every object, in order of appearance. None of these lists contain display copies.
        UberDictionary<Ptr<MatchObjectDefinition>, List<Ref<DrawnObject>>> DrawnObjectLists{
            "DrawnObjectLists", "DrawnObject.cs"};
        UberDictionary<CategoryID, List<Ref<DrawnObject>>> CategoryObjects{"CategoryObjects",
                                                                           "DrawnObject.cs"};
        UberDictionary<uint64_t, Ref<DrawnObject>> GuidMap{"GuidMap", "DrawnObject.cs"};
        List<Ref<DrawnObject>> Harvestables;
        List<Ref<DrawnObject>> OffGridObjects;  // those that need no cell
        List<Ref<DrawnObject>> Buildables;      // unfinished building sites
        List<Ref<DrawnObject>> Stealables;
        List<Ref<DrawnObject>> EnemyBreakables;
        List<Ref<DrawnObject>> LivingDragonBreakables;  // on living land

        int TotalDragonPower = 0;
        std::vector<SaveData_DrawnObject> UnplacedRecords;  // couldn't be recreated, so they stay in the save
        Ref<Node> s_dropTargetHighlight;                    // there is only one

    private:
        friend DrawnObject;
        Ref<Node> s_dropTargetInfo;  // shows what a dragon would do there
        Ref<DrawnObject> s_dropTargetMostRecentTarget;
    };
    static Statics& S();
    static OnBoard& Here();
    static List<Ref<DrawnObject>> GetAllDrawnObjects();
    static int GetObjectCountOfType(Ptr<MatchObjectDefinition> definition);
    /// The oldest one on the board, if any.
    static Ref<DrawnObject> FindOfType(Ptr<MatchObjectDefinition> definition);
    /// None (reported) for an unknown guid.
    static Ref<DrawnObject> TryGetFromGuidMap(uint64_t guid);
    /// What can be taken home, most valuable first.
    static List<Ref<DrawnObject>> GetCanBringHomeList();
    /// Outside the camp, and before anything in it has power, taken from its saved statistics.
    static int GetCampDragonPower(bool preferTotal);
    static void AddDragonPower(int amount);
    static Ref<Level> CurrentLevel();

    // ---- Where it is ----
    /// The cells that it covers; none if it needs no cell.
    const MetaCell& Footprint() const { return m_metaCell; }
    const MetaCell& TargetFootprint() const { return m_targetMetaCell; }  // where it is going
    bool RequiresCellPlacement() const;
    bool Dead() const { return bool(DeathComponent); }  // on dead land
    bool OnAnyDeadCell() const { return m_metaCell && m_metaCell.Dead(); }
    // Of the root; 0 once that is gone.
    float X() const { return RootPosition().x; }
    float Y() const { return RootPosition().y; }
    float Z() const { return RootPosition().z; }
    Vector2 Position2D() const { return RootPosition(); }
    float GetProperZDepth() const;
    /// Including the motion that moves the drawing away from the root.
    Vector3 DrawnObjectPosition() const;
    /// The box of its first renderer, up to date after any change; a point if it has none.
    Bounds DrawnBounds() const;
    Vector3 DrawnCenter() const { return DrawnBounds().Center(); }
    bool Intersects(Ref<DrawnObject> other) const;

    // ---- What it is doing, and what may be done with it ----
    MatchStateID State() const { return _matchState; }
    bool Idle() const { return _matchState == MatchStateID::Idle; }
    bool IsDying() const { return _matchState == MatchStateID::Dying || _matchState == MatchStateID::Death; }
    bool IsJustHidden() const { return m_deathReason == DeathReasonID::ToHouse; }
    bool Selected() const { return m_selected; }
    bool InLockMode() const { return IsLockMode; }       // the player fixed it in its place
    bool IsOrnament() const { return _IsInactivation; }  // does nothing, but still counts as what it is
    bool IsBusy();                                       // a server order holds it
    bool IsStuck() const;                                // stuck in honey
    bool HasSavablePosition() const {
        return _matchState != MatchStateID::Icon && _matchState != MatchStateID::DrawOnly;
    }
    /// In no merge, and on living land.
    bool IsFree() const;
    /// The same for an object that spawns others: it may also be on its way.
    bool CanSpawnObjectsRightNow() const;
    /// Whether magnets, errands and the dragon book may use it. Only players themselves merge locked objects.
    bool MayBeTaken() const { return !IsLockMode && !_IsInactivation; }
    bool AvailableForGeneralUse() const { return Idle() && !_IsInactivation && !Dead(); }
    bool CanDieFromTimeoutRightNow() const;
    bool ShouldCheckForSpriteFlip() const { return CanDieFromTimeoutRightNow(); }
    bool IsInAKillableState() const;
    virtual bool IsInASelectableState() const;
    bool IsInADraggableState() const;
    bool CanBeAddToEggStorage() const;
    bool CanQuickMakeBubble() const;
    bool IsValidCategoryForMakeBubble() const;

    // ---- What it holds and is worth ----
    bool HasCustomLoot() const;
    /// Created when first needed.
    Shared<LootBundle> CustomLootBundle();
    float Strength() const;
    void SetStrength(float strength);
    int SellValue() const;
    void SetDynamicSellValue(int coins);
    static bool IsPreventSell(Ptr<MatchObjectDefinition> definition);
    Ptr<LootTable> DeathLootTable() const;

    // ---- Moving it ----
    void SetRootPosition(Vector2 position);
    void MoveRootPosition(Vector2 way) { SetRootPosition(Position2D() + way); }
    void OccupyMetaCell(const MetaCell& newMetaCell, bool useOverlappingSlot = false);
    /// Leaves its cells; dead ones are healed.
    void VacateMetaCell();
    /// The same, but dead ones stay dead.
    void ReleaseMetaCell();
    struct TargetOptions {
        bool createGreenArrowFeedback = false, expectCurrentTargetMetaCellToBeNull = false,
             forceOccupyNewTargetImmediately = false;
    };
    /// Sends it there. Objects in its way make room if they can.
    void UpdateDragOrClickTargetCell(const MetaCell& newTargetCell) {
        UpdateDragOrClickTargetCell(newTargetCell, TargetOptions());
    }
    void UpdateDragOrClickTargetCell(const MetaCell& newTargetCell, TargetOptions options);
    /// Call it when the player drags or sends it there.
    void FollowPlayerTo(const MetaCell& target, bool showArrow = false);
    void SwoopOffGridTo(Vector2 point, bool showGreenArrow, bool userDirected);
    /// Refused if it is tied to something else. Without a callback, it disappears on arrival.
    bool TryFlyToUIAtScreenLocation(Ref<Node> uiTarget, Callback<void()> hitUICallback = {});
    /// For an object that lost its place: moves it to a free one nearby, or into a loot orb.
    void ForcePushHomelessObjectToNewLocationOrOrb(const MetaCell& nearCell);
    bool TrySwapObjectWith_OrMatchOverlap(Ref<DrawnObject> other);
    /// Moves it off a part of the board that must stay visible.
    void SetOffsetToCancelOverlap(Rect world);
    void MoveOffGridObjInBoundsIfNeeded();
    /// Puts it down for a magnet.
    void BeAttractedBy(const MetaCell& target);
    void OnDrag(Vector2 movement);
    void PlayerDroppedFromDrag();
    void InvalidPlacementDrop();
    static void HideDropTargetHighlightAndInfo();
    // For things on dead land that a drop would activate. There are none yet.
    void ShowDeadDropAutoTapTargetFeedback();
    bool CheckForDeadDropAutoTapConditions() const { return false; }
    void HideAnyDeadDropAutoTargetFeedback() {}

    // ---- Selecting and tapping it ----
    bool TrySelect();  // false if one of the game's filters forbids it
    virtual void Select();
    virtual void Deselect();
    virtual void Tapped();
    virtual void DoubleTapped();
    /// Shows a button over the object that carries out the tap.
    void ShowConfirmationPopup();
    void ConfirmedTap();
    void TriggerTapBehavior(TapBehaviorInput input);
    bool OnTapRequiresPayment() const;
    /// The player agreed to pay for its first tap.
    void TapPaymentConfirmed();
    bool WasUnlockedWithGems() const;
    bool HasTapsAvailable() const;
    bool OnlyOneTap() const;
    void TryRechargeTap();
    bool InRecharging() const;
    virtual std::string GetDescriptionForInfoBar() const;

    // ---- Merging it ----
    const List<Ref<DrawnObject>>& MatchPartners() const { return m_matchPartners; }
    bool IsMatchLeader() const { return m_matchTarget && m_matchTarget == this; }
    bool Matchable() const;
    virtual bool IsMergeableFromDragonBookUI();
    /// Whether this object's recipe takes the other one as a partner.
    bool IsValidInputCategoryMatch(Ref<DrawnObject> partner) const;
    /// Merges it with these, wherever they are.
    bool MergeWith(const List<Ref<DrawnObject>>& partners);
    /// Merges it with the like objects around it, if there are enough.
    bool TryFindAndTriggerAnyMerges();
    /// Claims them as partners, and shows that they could merge.
    void CheckForMatchPartners();
    void CheckForMatchPartners_OffGrid();
    /// Adds all like objects around that place, without claiming them.
    void CheckForMatchPartnersInCell(const MetaCell& footprint, List<Ref<DrawnObject>>& partners);
    bool EnoughMatchPartners() const;
    void ClearMatchPartners();
    virtual bool TryClaimForMatch(Ref<DrawnObject> requester);
    /// Makes it a partner that may be found again.
    void SetStateForOffGridRematchTest() { SetMatchState(MatchStateID::ReservedForMatchRecheck); }
    void CreateMatchParticles() const;

    // ---- Using it: a reserved object stays idle ----
    const List<Ref<DrawnObject>>& Users() const { return m_users; }
    /// Whether a dragon could do anything here, by itself or on the player's orders.
    bool HasActionsAvailable(AutonomyLevelID level) const;
    void ReleaseFromUse(Ref<DrawnObject> user);
    bool Build_IsAvailable() const;
    bool TryReserveForBuild(Ref<DrawnObject> reserver);
    bool WorkOnIsAvailable() const { return AvailableForGeneralUse() && WorkableComponent; }
    bool CanFarming() const { return WorkBar && m_users.IsEmpty(); }
    bool TryReserveForFarm(Ref<DrawnObject> reserver);
    bool InFarming() const { return unselectableStatus == 1; }
    bool Harvest_IsAvailable(AutonomyLevelID level) const;
    /// A dragon sent by the player replaces one that came by itself.
    bool TryReserveForHarvest(Ref<Monster> reserver, AutonomyLevelID level);
    void ReleaseFromHarvestReservation(Ref<Monster> harvester);
    bool HasHarvestCharges() const;
    float GetHarvestTime() const;  // seconds
    /// Returns what a dragon carries off. The last charge removes the object.
    Ref<DrawnObject> Harvest();
    /// For the magic pool, which sets its own number of harvesters and harvest time.
    void SetSuperMode(bool enabled, int concurrent, int harvestTime);
    int GetSuperActionCnt() const;
    // Called by the working dragon's motion: every second leg shows an effect on the object.
    void TweenRotateByOnCompleteCallback(std::string_view animationName);
    void TweenBuildOnUpdateCallback(std::string_view animationName);
    // Called by the dragon or zomblin that carries it.
    void YouAreBeingCarried(Ref<DrawnObject> carrier);
    void BeDroppedFromCarry(const MetaCell& target);
    void YouAreGoingToBeDroppedIntoLootOrbFromCarry();

    // ---- Fighting it ----
    float HitPoints() const { return HP; }
    /// True if that killed it.
    bool DoDamage(float damage);
    // For zomblins.
    bool EnemeyCanTargetForUse() const { return AvailableForGeneralUse(); }
    bool TryClaimForEnemyAction();
    void UnclaimByEnemy() { SetMatchState(MatchStateID::Idle); }

    // ---- Changing its state ----
    void SetMatchState(MatchStateID state);
    void TrySwitchToSwooping();
    void SetLockMode(bool isLock, bool forceHighlight);
    /// Unlocks a few per frame.
    static Task<> UnlockAllLockMode();
    void SetInactivation();  // makes it an ornament
    /// Marks it as held by a server order, for a limited number of frames. The token is the frame's number.
    bool SetBusy(int token);
    bool UnSetBusy(int token);
    static void ShowBusy();
    /// The new object takes its place. If that is larger, returns none (reported) and keeps the old one.
    Ref<DrawnObject> DestroyAndReplaceWith(Ptr<MatchObjectDefinition> definition, bool wasConstructed);
    /// Replaces a temporary object with the real one, once the game knows it again.
    Ref<DrawnObject> SwapWithOriginal();
    void TryAddDeathComponents();  // if its land is dead
    void TryRemoveDeathComponents();
    void NeighborCellJustRevived(Ref<Cell> cell);

    // ---- Removing it ----
    /// False if it can't die now. It shrinks first, unless it is killed instantly.
    bool TrySetToSetToDying(DeathReasonID reason, bool instakill = false,
                            float timeToShrink = k_timeToShrinkAndDie);
    /// Removes it at once.
    virtual void DestroyDrawnObject(DeathReasonID reason);
    void DestroyDrawnObject() { DestroyDrawnObject(m_deathReason); }
    /// The same for an object that may not be on any list yet.
    void DestroyDrawnObject_Immediate(DeathReasonID reason);
    virtual void DieFromNoHP();
    /// `isInDoubt`: the press may have been meant for something else, so the player is always asked.
    void TrySell(bool disableConfirm = false, bool ignoreSellable = false, bool isInDoubt = false);
    /// Keeps the node as a mere picture.
    void DestroyComponent();

    // ---- Saving it ----
    virtual bool ShouldSave() const;
    SaveData_DrawnObject GetSaveDataObject();
    /// The record of a new object that is never on the board.
    static SaveData_DrawnObject Create_SaveData(Ptr<MatchObjectDefinition> definition, CreateReason reason);
    static List<Ref<DrawnObject>> GetSaveList();
    static std::vector<SaveData_DrawnObject> GetSaveDataForAllDrawnObjects();
    /// Called for a loaded save, with its counter. The server also remembers guids given
    /// after that save: skip them.
    static void SkipUsedGuids(uint64_t saved);

    // ---- What it shows ----
    Ref<Component_ProgressMeter> AttachProgressBar(const std::string& barPrefabName,
                                                   bool searchForLabel = false, float verticalOffset = 0,
                                                   bool overWorld = true);
    void DetachProgressBar();
    Ref<Component_ProgressMeter> GetProgressBar() const { return m_meter; }
    /// An empty text removes the label.
    void SetLabel(std::string_view text);
    void TryRemoveLock(bool playEffects);  // the sign on things that must be paid for
    void TryAddTapArrow(bool force = false);
    void TryRemoveTapArrow();
    bool TryAddDoubleTapArrow();
    void AttachParticles(const std::string& particlesPrefab, float particleZPush);
    void UpdateZ(bool force);
    void RestoreLocalPositionScaleRotation();
    void RefreshShrinkScaleFromTapOrHarvest();
    void UpdateOriginalHeightOffsetTopTop();  // Call it after its size has changed.
    void Test_UpdateScale(float scale);       // for developers: its new size at rest

    // ---- What it tells ----
    Event<MatchStateID> OnMatchStateChanged;
    Event<DrawnObjectLifeCycle> OnTriggerLifeCycle;
    Event<std::string&> OnCreateDeathLoot;  // listeners may choose another template
    DrawnObjectHandler OnDrawnObjDestroyed, OnDrawnObjProgressTrigger, OnDrawnObjProgressInactivation;
    Observable<bool> busyMode;  // whether it shows that a server order holds it

    // ---- The engine's hooks ----
    void Awake() override;
    void Start() override;
    void Update() override;
    void LateUpdate() override;
    void OnDestroy() override;
    /// Runs once: from `Start`, or earlier for loaded objects.
    virtual void MainInitialization();

    // ---- Where it comes from; most are set between its creation and its start ----
    bool LoadedFromSave = false;
    bool MakeImmuneToDeathOnCreation = false;
    bool CreatedDuringFreshMapLoad = false;
    bool IsOnlyARecord = false;            // made for its save record, and never on the board
    bool DroppedFromInstanceLoot = false;  // came out of a loot orb that held this very object
    bool MasterCreatedByMatch = false;     // the main output of a merge
    bool WasTheMasterMatchOutput = false;
    bool CreatedByMatch = false;
    uint64_t MatchChainOriginatorGuid = k_NO_GUID;  // the object that started its chain of merges
    int ChainReactionDepth = 0;                     // 1 for the results of the first merge
    /// The offer that it came from. Given; nothing in the game reads it.
    std::string AssignedBundleID;
    BringHomeType bringHomeType{};
    int64_t giftItemId = 0;
    bool m_justBuilt = false;

    // ---- Its state in detail ----
    bool m_initialized = false;
    DeathReasonID m_deathReason = DeathReasonID::None;
    std::optional<Timer> m_deathTimer;  // first its lifetime, then the time for shrinking
    bool Killed = false;                // by losing its last hit point
    Ref<DrawnObject> m_matchTarget;     // the leader that claimed it; itself if it leads
    Vector2 m_offGridSwoopTarget;
    bool m_looksAgain = false;  // looks for partners again once it stands, as new ones may have come
    bool _InMagnetStatus = false;
    bool unSelectable = false;
    int unselectableStatus = 0;  // 1 while a farm worker uses it
    int _busyFrameCount = 0;     // the frame in which a server order took it; 0 for none
    int m_tapsLeft = 0, m_startingTaps = 0;
    bool m_onTapCostPaid = false;  // saved
    std::optional<Timer> m_tapRechargeTimer;
    int64_t NextTapRechargeStamp = 0;  // unix seconds
    int adsLeftCount = 0;              // videos left today
    int64_t adsRefreshTime = 0;
    bool _superMode = false;  // from the magic pool
    int m_numDragonAttackers = 0;
    int m_spawnChargesLeft = 0;

    // ---- Its nodes and drawing ----
    Ref<Node> m_root;
    Ref<Node> m_localPositionAnimTarget;  // "PosAnimTarget"
    Ref<Node> m_top, m_bottom;            // optional marks at the drawing's ends
    Vector3 m_restingScale{1, 1, 1};      // the object's local scale between motions
    Vector3 m_originalPosition;           // of the animation target, as it woke
    Quaternion m_originalRotation;        // local, as it woke or was last turned
    bool ForceUpdateZ = false;            // update its depth every frame
    int m_tweenBuildVFXThrottle = 0;
    Ptr<SoundClip> OnTapAudioOverride;

    // ---- Its parts and signs ----
    Ref<Component_BaseAnimTween> m_baseAnimComponent;  // how it moves while it idles
    Ref<Component_DragMomentum> m_dragMomentum;
    Ref<Component_Spawner> m_spawnComponent;
    Ref<Component_MonsterHome> m_homeComponent;
    Ref<Component_LevelMeter> m_LevelMeterComponent;
    Ref<Component_Constructible> Constructible;
    Ref<WorkableOn> WorkableComponent;
    Ref<Component_VezWorkerBar> WorkBar;
    Ref<Component_FilledWithDeath> DeathComponent;  // only on dead land
    Shared<LootBundle> m_customLootBundle;
    Ref<Component_ObjectLabel> ObjectLabel;
    Ref<Component_ObjectContainer> ObjContainer;
    Ref<TapsLeft_Visualizer> m_tapVisualizer;
    Ref<Node> m_tapArrow;

protected:
    // ---- For creatures ----
    /// Reports an object that is gone.
    static bool Verify(const Ref<DrawnObject>& object);
    /// The nearest of them, if any.
    Ref<DrawnObject> GetClosest(const List<Ref<DrawnObject>>& objects) const;
    bool InRangeToAttack(Ref<DrawnObject> target) const;
    bool Highlighted() const { return bool(m_highlight); }
    void ClearLabel() { SetLabel({}); }
    void ShowDropTargetHighlight(Ref<DrawnObject> target, std::string_view info);
    void MoveRootTowardAtSpeed(Vector2 destination, float speed);
    /// Moves it by that share of the way per frame, but no faster than the speed.
    void MoveRootToward_WithRubberBand(Vector2 destination, float ratio, float maxSpeed);

    Vector3 m_originalScale{1, 1, 1};     // local, as it woke
    bool m_destroyedImmediately = false;  // perhaps before any list contained it
    bool m_dragonPowerTalliedThisLoad = false;
    Ref<Component_ProjectileLauncher> m_projectileLauncher;

private:
    static constexpr float k_SwoopDistanceRatioToCoverPer60thSecond = 0.125f,
                           k_SwoopDistanceTolerance = 0.01f, k_SwoopForceCompleteTolerance = 0.15f;
    static constexpr float k_FlyToUISpeed_ScreenCoveredPerSecond = 1.5f;
    static constexpr float k_MatchSwoopDistanceRatioToCoverPer60thSecond = 0.2f;
    static constexpr float k_timeToShrinkAndDie = 0.5f;  // seconds
    static constexpr float k_CarryObjectSize = 0.4f;
    static constexpr int k_minDynamicMeterWidth = 100;  // given; nothing in the game reads it
    static constexpr float k_secondsToTimeoutHPMeter = 6;
    static constexpr float k_secondsTimeoutAfterTapToActivateBeforeDoubleTapSendsDragon = 2.5f;
    static constexpr int BUSY_FRAME_COUNT = 400;
    static constexpr float DelayUIShowDelay = 3;  // seconds
    static constexpr float k_MIN_SHRINK_SCALE_FROM_TAP_AND_HARVEST = 0.5f;

    // ---- Creation and life (DrawnObject_Creation.cpp, DrawnObject.cpp) ----
    void InitAsIcon(IconOptions options);
    /// A stand-in for a kind that the game no longer knows. None if there is no stand-in of that size.
    static Ref<DrawnObject> CreateTemporaryObject(const std::string& prefabName, int width, int height,
                                                  Ptr<MatchObjectDefinition> originalDefinition);
    static Ptr<MatchObjectDefinition> GetTemporaryObjectDef(int width, int height);
    void SetAsTemporary(const std::string& prefabName, Ptr<MatchObjectDefinition> temporary,
                        Ptr<MatchObjectDefinition> original);
    void BuildNodes();
    void LoadFromLocalData();
    void PlaceDuringLevelLoad();
    void RunCreationFeatures();
    void ResumeDying();
    bool IsNew() const { return !LoadedFromSave && !ReloadFromSavedOldVersion; }
    void SetGuid();
    void ResetToNewGuid();
    void AddToGuidMap();
    void AddToCategoryLists();
    void RemoveFromCategoryLists();
    void ReportNotListed(const std::string& where) const;
    Vector3 RootPosition() const;
    Ref<::Renderer> Renderer() const;

    uint64_t m_guid = k_NO_GUID;
    int WidthCell = 0, HeightCell = 0;       // in cells, for a loaded object
    bool _requiresCellPlacement = false;     // used without an original definition
    bool ReloadFromSavedOldVersion = false;  // starts over from its definition
    bool WasDeadWhenSaved = false;
    IconOptions _iconOptions;
    Ref<Node> Icon_SuperRootForAnchor;
    float m_originalHeightOffsetToTop = 0;  // from the root to the top of the drawing
    int m_originalSortingLayerID = 0;
    Vector3 LastPosition;  // of the root, one frame ago
    Rect rect;             // replaces the drawing's bounds if it isn't empty
    mutable Ref<::Renderer> m_renderer;

    // ---- States (DrawnObject_States.cpp) ----
    // An idle object without a running timer gets no updates until its state changes.
    virtual void WakeUp();
    virtual void Sleep();
    bool HasActiveTimers() const;
    void Freeze(int frames);
    void SwoopToCell_ForceComplete();
    bool SwoopToCell_IsCloseEnoughToForceComplete() const;
    bool TryOccupyTargetCell();
    bool CanLoseLifetimeRightNow() const;
    bool InTappableState() const;
    bool IsInASellableState(bool ignoreSellable) const;
    virtual bool CanBringHome() const;
    bool ShouldCreateDeathLoot() const;
    void Update_AtRest();
    void TryChainReactionMatch();
    void LeaveChain();
    static float SwoopShare();  // of the remaining way, in this frame
    void Update_SwoopToCell();
    void Update_SwoopToOffGridLocation();
    void Update_FlyingToUI();
    void Update_Matching();
    void UpdateDying();
    void TriggerDeathLootTableAndKillMe();
    void UpdateLifetimeAndTimers();

    MatchStateID _matchState = MatchStateID::Idle;
    bool m_didFirstIdleUpdate = false;
    int _frozenTime = 0;   // frames left
    Ref<Node> m_uiTarget;  // while it flies to the interface
    Callback<void()> m_hitUICallback;

    // ---- Dragging and its place (DrawnObject_Dragging.cpp) ----
    void ClearCurrentPushList();
    void UpdatePushListForNewTargetMetaCell();
    void RemoveFromPushList(int index);
    Ref<DrawnObject> GetDropTarget() const;
    Ref<DrawnObject> GetDropTargetUnder(Vector2 world) const;
    virtual bool UpdateDragTargetFeedback(Ref<DrawnObject> target);
    virtual void DroppedOnPotentialActionObject(Ref<DrawnObject> target, bool showFeedback);

    MetaCell m_metaCell, m_targetMetaCell;
    bool m_userDirectedOffGridSwoop = false, m_userDirectedOnGridSwoop = false;  // the player dropped it
    List<Ref<DrawnObject>> m_pushList;  // objects that make room at the target

    // ---- Selection and orders (DrawnObject_Selection.cpp, DrawnObject_Busy.cpp) ----
    void HighlightGreen();
    void RemoveHighlight();
    std::string HighlightName() const;
    void AddGreenArrow(Vector2 point);
    void RemoveGreenArrow();
    Task<> ShowBusyUI();

    bool m_selected = false;
    bool IsLockMode = false;
    bool _IsInactivation = false;
    Ref<Node> m_highlight;
    Ref<DrawnObject> m_greenDownArrow;  // over a target that the player chose
    Ref<Node> BusyUI;

    // ---- Merges (DrawnObject_Partners.cpp, DrawnObject_Matching.cpp) ----
    bool CheckForEnoughMatchPartnersWithRespectToCell(const MetaCell& footprint);
    void ReleaseMatchReservation();
    bool TryOverlapOccupyTargetCell();
    bool TryOccupyTargetMetaCellByPushingOccupants();
    bool MayBeginMerge() const;
    /// Merges its current group, if it has one.
    bool TryActivateMatch();
    void TakeLatePartners();
    void LosePartner(Ref<DrawnObject> partner);
    void AddVisualsAsAMatchPartner(Ref<DrawnObject> leader, const MetaCell& target);
    void PlayMatchCreatedSound() const;
    void Update_Matching_CheckForFinaleReadiness();
    void Update_Matching_MatchSlaveUpdate();
    void TallyMergeOutputs(int inputs);
    void FinishMerge();
    struct MergeChain;
    Ref<DrawnObject> HandleChanceDrops(const List<std::string>& names, Vector2 point,
                                       const MergeChain& chain);
    void HandleExcessInputs(Vector2 point, const MergeChain& chain);
    void GiveInputsBack();

    List<Ref<DrawnObject>> m_matchPartners;
    Ref<DrawnObject> m_wantedBy;  // looked for this one too early; looks again once it stands
    bool m_readyToBeDestroyedOnMatchComplete = false;
    int m_extraMatchTriples = 0, m_bonusMatchOutputsFrom5Matches = 0;
    int m_matchInputOverflowPast3 = 0, m_matchObjectRemainders = 0;
    int m_dragonPowerCreatedInMatch = 0;
    int m_finaleRetries = 0;  // frames in which the recipe gave nothing known
    bool IsLeftoverFromMatch = false;
    bool m_checkedForChainReactions = false;

    // ---- Use and hit points (DrawnObject_Use.cpp, DrawnObject_Health.cpp) ----
    bool TryReserveForGeneralUse(Ref<DrawnObject> reserver);
    void Remember(Ref<Monster> harvester, AutonomyLevelID level);
    bool HarvestSlotsAvailable(AutonomyLevelID level) const;
    int GetConcurrentHarvest() const;
    void HarvestExhausted();
    void ActivateHarvestVFX();
    void ActivateBuildVFX();
    float TopOf(const DrawnObject& carrier) const;
    bool UpdateHP(float change);
    void ShowHealthMeter();
    void UpdateHealthMeter();
    void DropDefeatLoot();

    List<Ref<DrawnObject>> m_users;
    List<Ref<Monster>> m_harvesters;
    int m_harvestChargesLeft = 0, m_startingHarvestCharges = -1;
    std::optional<Timer> m_harvestTimeoutTimer;
    int _maxConcurrent = 0;
    int _superHarvestTime = 1;  // given; nothing in the game reads it
    int m_tweenRotateThrottle = 0;
    float HP = 0;
    Ref<Component_ProgressMeter> m_meter;
    std::optional<Timer> m_meterTimeout;  // hides the hit-point meter

    // ---- What its kind brings along (DrawnObject_Features.cpp) ----
    bool ShouldCountDragonPower() const;
    void TryTrackNewDragonPower();
    void ReduceDragonPower();
    void ThrowDragonPowerFloatingText();  // where each new thing tells its own power
    void DropBonusPoints();
    void TryGiveCreationPoints();
    void TryCreateChainBonusEssence();
    void TryAddWinObjectParticles();
    void Init_TrySatisfyGoals();
    Ref<Node> AddSign(const char* prefabName, const char* what);
    void TryAddLock();
    void BeginRechargeTap();
    void ContinueRechargeTap(float secondsLeft);
    void UpdateTapRecharge(float delta);
    bool TryReplenishTap();

    float m_dynamicStrength = 0;
    bool spawnComponentExists = false;
    Ref<Node> m_lock;  // the "Lock" sign, for things that must be paid for
    std::optional<Timer> m_autoTapTimer;
    std::optional<TimeStamp> m_tapToSendDragonTimeStamp;  // when a tap on it last did something
    int m_lastHarvestTapChargeTotalForShrink = 0;

    // ---- Its end (DrawnObject_Destruction.cpp) ----
    void DoTriggerDeathLootTableAndKillMe();
    bool CheckSellConfirm() const;
    void Event_TrySellConfirmed();

    bool m_instakillOverride = false;  // dies without shrinking
    bool m_destroyedProperly = false;
    bool m_onDestroyCalled = false;
    bool didDestroyComponent = false;  // only this component was destroyed
    bool DeathLootCreated = false;     // saved
    bool m_hasDynamicSellValue = false;
    int m_dynamicSellValue = 0;  // coins

    // ---- Saving (DrawnObject_Saving.cpp) ----
    /// Dragons may be saved elsewhere.
    virtual bool ShouldSaveToLevelFile() const;
    void InitFromSaveData(const SaveData_DrawnObject& record);
    void LoadUsesFromSave(const SaveData_DrawnObject& record);
    void LoadChargeTimeFromSave(const SaveData_DrawnObject& record, bool isTemporary);
};
