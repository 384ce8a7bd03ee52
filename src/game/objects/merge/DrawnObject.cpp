// The life of an object, and the lists through which the game finds it.
#include "objects/merge/DrawnObject.h"

#include <fmt/format.h>

#include "board/fog/CloudDungeon.h"
#include "board/fog/Component_FilledWithDeath.h"
#include "board/grid/Board.h"
#include "board/grid/Cell.h"
#include "core/app/DEBUG.h"
#include "core/app/Faults.h"
#include "core/app/Utils.h"
#include "core/game/Game.h"
#include "core/objects/Globals.h"
#include "creatures/Component_ProjectileLauncher.h"
#include "creatures/Enemy.h"
#include "creatures/Monster.h"
#include "devtools/DebugPrint.h"
#include "engine/core/Log.h"
#include "engine/core/Scene.h"
#include "engine/core/Time.h"
#include "engine/drawing/Renderer.h"
#include "engine/picking/Collider.h"
#include "engine/platform/App.h"
#include "engine/text/DateTime.h"
#include "fx/motion/Component_BaseAnimTween.h"
#include "level/GoalManager.h"
#include "level/Level.h"
#include "loot/LootBundle.h"
#include "loot/LootOrb.h"
#include "objects/behaviours/Component_Constructible.h"
#include "objects/behaviours/Component_Jackpot.h"
#include "objects/behaviours/Component_Spawner.h"
#include "objects/behaviours/CustomCalls.h"
#include "objects/behaviours/OnTapBehaviorDefinition.h"
#include "objects/behaviours/PivotHelper.h"
#include "objects/farm/Component_VezWorkerBar.h"
#include "objects/merge/Component_DragMomentum.h"
#include "objects/merge/Component_DrawnPositionHelper.h"
#include "objects/merge/FCUtils.h"
#include "objects/merge/MatchObjectDefinition.h"
#include "save/records/ObjectRecords.h"
#include "worldmap/tips/TomeTip.h"

DrawnObject::DrawnObject() = default;
DrawnObject::~DrawnObject() = default;
DrawnObject::OnBoard& DrawnObject::Here() {
    return SceneStatic<OnBoard>();
}
DrawnObject::Statics& DrawnObject::S() {
    return Static<Statics>();
}

// ---- Its nodes ----

void DrawnObject::Awake() {
    m_baseAnimComponent = GetComponent<Component_BaseAnimTween>();
    BuildNodes();
    m_originalPosition = m_localPositionAnimTarget->LocalPosition();
    m_restingScale = m_originalScale = GetNode()->LocalScale();
    m_originalRotation = GetNode()->LocalRotation();
    if (Ref<::Renderer> renderer = Renderer()) m_originalSortingLayerID = renderer->SortingLayer();
    UpdateOriginalHeightOffsetTopTop();
    if (auto marks = GetComponentInChildren<Component_DrawnPositionHelper>(true)) {
        m_top = marks->Top;
        m_bottom = marks->Bottom;
        if (m_top) m_top->SetParent(m_localPositionAnimTarget);
        Destroy(Ref<Component>(marks));
    }
    if (auto pivot = GetComponent<PivotHelper>()) pivot->SetUpTarget(m_localPositionAnimTarget, this);
}

/// Puts the object below its root and the node for motions.
void DrawnObject::BuildNodes() {
    Ref<Node> own = GetNode();
    if (!m_root) {
        if (own->Parent())
            ReportFault(own->Name() +
                        ": ERROR>> Root needs to be set in the editor on the DrawnObject "
                        "component. Drag the root object into the root field.");
        m_root = Globals::CreateNewRoot();
        m_root->SetPosition(own->Position());
    }
    if (auto pivot = GetComponent<PivotHelper>())
        own->SetPosition(own->Position() - Vector3(pivot->positionOffset));
    m_localPositionAnimTarget = Node::Create("PosAnimTarget", m_root);
    m_localPositionAnimTarget->SetPosition(own->Position());
    own->SetParent(m_localPositionAnimTarget);
}

// ---- Its beginning ----

void DrawnObject::UpdateOriginalHeightOffsetTopTop() {
    m_originalHeightOffsetToTop = DrawnBounds().max.y - Y();
}

void DrawnObject::Start() {
    MainInitialization();
}

void DrawnObject::MainInitialization() {
    if (m_initialized) return;
    m_initialized = true;
    SetGuid();
    const std::string name = GetNode()->Name();
    if (_matchState == MatchStateID::Death)
        return ReportFault("物体在执行Start()阶段 但是当前状态为死亡状态: " + name);
    if (!Definition) {
        Definition = MatchObjectDefinition::Find(name);
        if (!Definition) Definition = MatchObjectDefinition::Find(name + "_Root");
        if (!Definition) {
            ReportFault("** 找不到该物体的物品配置信息: " + name);
            Destroy(m_root);
            return;
        }
        OriginalDefinition = Definition;
    }
    if (DEBUG::S().CheckErrors_ThisIsASlowOperation && !IsIcon && Definition->Selectable &&
        !GetComponentInChildren<Collider>(true)) {
        ReportFault("An object of the board can't be touched: " + name);
        return DestroyDrawnObject_Immediate(DeathReasonID::Error);
    }
    m_root->SetName(fmt::format("{}{} [{}]", IsIcon ? "ICON: " : "", Definition->EnglishName, m_guid));
    if (!HasSavablePosition()) return;  // display copies end here

    bool isActive = !_IsInactivation;
    if (!LoadedFromSave || ReloadFromSavedOldVersion) LoadFromLocalData();
    AddToCategoryLists();
    if (!Game::InLevelOrHome()) return;
    PlaceDuringLevelLoad();
    if (_matchState == MatchStateID::Death) return;

    if (isActive && Definition->TapBehavior && Definition->TapBehavior->Has_AutoTap())
        m_autoTapTimer.emplace(Definition->TapBehavior->AutoTap_Seconds);
    RefreshShrinkScaleFromTapOrHarvest();
    Init_TrySatisfyGoals();
    if (Definition->Draggable && !Definition->RequiresCellPlacement)
        m_dragMomentum = AddComponent<Component_DragMomentum>();
    if (isActive) {
        RunCreationFeatures();
        ResumeDying();
    } else {
        TryTrackNewDragonPower();
    }
    if (Definition->IsFog) {
        UpdateZ(true);
        SetEnabled(false);
    }
    if (!AsMonster()) S().OnObjectSpawn.CallEach("OnObjectSpawn", this);
}

/// Initialises a new object from its definition.
void DrawnObject::LoadFromLocalData() {
    m_tapsLeft = m_startingTaps = Definition->NumTaps.Random();
    adsLeftCount = Definition->AdsCountBornEmpty ? 0 : Definition->AdsCount;
    adsRefreshTime = Utils::GetNextDayStamp();
    TryRechargeTap();
    if (Definition->HarvestIsExhaustible())
        m_harvestChargesLeft = m_startingHarvestCharges = Definition->HarvestCharges;
    if (Definition->LifetimeRange) m_deathTimer.emplace(*Definition->LifetimeRange);
    spawnComponentExists = Definition->SpawnsObjects() && !Definition->SpawnDefinition->HasInfiniteSpawns();
    if (spawnComponentExists) m_spawnChargesLeft = Definition->SpawnDefinition->SpawnCycleCharges;
    HP = float(Definition->StartingHP);
    Component_VezWorkerBar::AddTo(this);
}

/// While the level loads, objects find their cells by their position.
void DrawnObject::PlaceDuringLevelLoad() {
    if (!RequiresCellPlacement()) {
        if (!MakeImmuneToDeathOnCreation && (IsNew() || WasDeadWhenSaved)) TryAddDeathComponents();
        return;
    }
    if (m_metaCell || _matchState == MatchStateID::BeingCarried || _matchState == MatchStateID::Keyhole ||
        IsOnlyARecord || CurrentLevel()->LoadComplete)
        return;
    MetaCell footprint = Board::Instance()->GetMetaCell_CenteredOn(Position2D(), this, true);
    if (footprint && !footprint.Occupied()) {
        SetRootPosition(footprint.Center);
        OccupyMetaCell(footprint);
        // The player left while holding the key over it.
        if (Ref<Cell> anchor = footprint.Anchor(); anchor->IsLockedKeyhole())
            CloudDungeon::UnlockCloudDungeon(anchor->KeyedFogGroupId, true);
        return;
    }
    if (footprint) {
        ReportFault(
            m_root->Name() + " is trying to occupy a cell that's already occupied, at " +
            footprint.ToString() +
            ", in DrawnObject.Start(). This may happen if this is an object loaded from save that was saved "
            "during an overlaping match that didn't finish, and so it saved in the overlapping  occupant "
            "spot. This is okay, but other cases are not expected.");
    } else {
        ReportFault("Could not get meta cell for: " + ToString() +
                    ". Board is too full. Putting it into a loot orb intead.");
    }
    LootOrb::CreateFromInstance(this);
    DestroyDrawnObject_Immediate(footprint ? DeathReasonID::ToBubble : DeathReasonID::Error);
}

void DrawnObject::RunCreationFeatures() {
    if (_matchState == MatchStateID::Keyhole) return;
    Component_Jackpot::AddTo(this);
    if (Definition->SpawnsObjects()) m_spawnComponent = AddComponent<Component_Spawner>();
    for (const std::string& name : Definition->Event_CreatedFunction) CustomCalls::Run(name, this);
    TryGiveCreationPoints();
    TryCreateChainBonusEssence();
    TryAddLock();
    TryAddTapArrow();
    TryAddWinObjectParticles();
    if (!Definition->OnCreatedDialogID.empty())
        Globals::WaitThenDo(2.5f, {this, [this] { TomeTip::ShowDialog(Definition->OnCreatedDialogID); }},
                            true);
    TryTrackNewDragonPower();
    if (!Definition->Shoots()) return;
    m_projectileLauncher = GetComponentInChildren<Component_ProjectileLauncher>(true);
    if (m_projectileLauncher) return m_projectileLauncher->Init(this);
    ReportFault(
        "Prefab for " + m_root->Name() +
        " has projectile data, but has no Component_ProjectileLauncher on it. That should be attached "
        "to a separate game object at the location of projectile origin under the DrawnObject.");
}

/// An object saved as broken or used up must still be removed, and leave the loot that it owes.
void DrawnObject::ResumeDying() {
    const auto& taps = Definition->TapBehavior;
    if (Killed)
        TrySetToSetToDying(DeathReasonID::NoHPLeft);
    else if (taps && taps->DieOnTap && !HasTapsAvailable())
        TrySetToSetToDying(DeathReasonID::Tapped);
    else if (Definition->HarvestIsExhaustible() && m_harvestChargesLeft < 1)
        TrySetToSetToDying(DeathReasonID::HarvestedAway);
}

void DrawnObject::InitAsIcon(IconOptions options) {
    IsIcon = true;
    _iconOptions = options;
    SetMatchState(MatchStateID::Icon);
}
void DrawnObject::InitAsDrawOnly() {
    IsIcon = true;
    SetMatchState(MatchStateID::DrawOnly);
}

// ---- Guids ----

void DrawnObject::SetGuid() {
    if (!LoadedFromSave) return ResetToNewGuid();
    S().s_highestGuidFound = std::max(S().s_highestGuidFound, m_guid);
    S().s_guidCounter = std::max(S().s_guidCounter, m_guid + 1);
}
void DrawnObject::SkipUsedGuids(uint64_t saved) {
    constexpr uint64_t k_mostBetweenSaves = 1'000'000;  // the clock may have been set back
    constexpr int64_t k_ticksPerMicrosecond = DateTime::k_ticksPerSecond / 1'000'000;
    uint64_t now = uint64_t((DateTime::UtcNow().Ticks() - Time::k_unixEpochTicks) / k_ticksPerMicrosecond);
    S().s_guidCounter = std::max({S().s_guidCounter, saved + k_mostBetweenSaves, now});
}
void DrawnObject::ResetToNewGuid() {
    m_guid = S().s_guidCounter++;
}
void DrawnObject::AddToGuidMap() {
    while (Here().GuidMap.ContainsKey(m_guid)) {
        ReportFault(fmt::format("Trying to add dupe GUID to GUID map: {} {}\n---> Resetting Guid.",
                                ToString(), m_guid));
        ResetToNewGuid();
        ReportFault(fmt::format("New GUID: {}", m_guid));
    }
    Here().GuidMap.Add(m_guid, this);
}
Ref<DrawnObject> DrawnObject::TryGetFromGuidMap(uint64_t guid) {
    Ref<DrawnObject> object = Here().GuidMap[guid];
    if (!object)
        ReportFault(fmt::format(
            fmt::runtime(Here().GuidMap.ContainsKey(guid)
                             ? "Got DrawnObject based on GUID: {} in GuidMap, but its gameObject is null."
                             : "Trying to look up object based on GUID: {} in GuidMap, but it's not there."),
            guid));
    return object;
}

// ---- The lists ----

namespace {
template <class Visit>
void ForEachRole(const DrawnObject& object, Visit visit) {
    DrawnObject::OnBoard& lists = DrawnObject::Here();
    const MatchObjectDefinition& kind = *object.Definition;
    if (!kind.HarvestLootName.empty()) visit(lists.Harvestables, "a harvestable list", true);
    if (kind.Stealable) visit(lists.Stealables, "a stealables list", true);
    if (kind.EnemyBreakable) visit(lists.EnemyBreakables, "a breakables list", true);
    if (kind.DragonBreakable && !object.Dead())
        visit(lists.LivingDragonBreakables, "a breakables list", true);
    if (object.Constructible && object.Constructible->IsBuilding)
        visit(lists.Buildables, "a buildables list", true);
    if (!kind.RequiresCellPlacement) visit(lists.OffGridObjects, "", false);
}

void PrintHarvestables(const DrawnObject& object, const char* what) {
    if (!object.Definition->HarvestLootName.empty())
        DebugPrint(&DEBUG::PrintHarvestableCount, "{0} {1} the harvestables: {2}", object.ToString(), what,
                   DrawnObject::Here().Harvestables.Count());
}
}  // namespace

void DrawnObject::AddToCategoryLists() {
    if (IsNew()) AddToGuidMap();
    ForEachRole(*this, [this](List<Ref<DrawnObject>>& list, const char*, bool) { list.Add(this); });
    PrintHarvestables(*this, "joins");
    for (CategoryID category : Definition->Categories.Items()) {
        if (!Here().CategoryObjects.ContainsKey(category)) Here().CategoryObjects.Set(category, {});
        Here().CategoryObjects.TryGetValue(category)->Add(this);
    }
    if (!Here().DrawnObjectLists.ContainsKey(Definition)) Here().DrawnObjectLists.Set(Definition, {});
    Here().DrawnObjectLists.TryGetValue(Definition)->Add(this);
}

void DrawnObject::ReportNotListed(const std::string& where) const {
    if (!m_destroyedImmediately)
        ReportFault("Object wasn't found in " + where +
                    " in RemoveFromCategoryLists().\nThis is okay for objects with "
                    "m_destroyedImmediately set, but it wasn't set for this object: " +
                    GetNode()->Name());
}

void DrawnObject::RemoveFromCategoryLists() {
    if (!Definition) return;
    if (Here().GuidMap[m_guid] == this)
        Here().GuidMap.Remove(m_guid);
    else
        ReportNotListed("the GUID Map");
    if (IsIcon) return;
    ForEachRole(*this, [this](List<Ref<DrawnObject>>& list, const char* name, bool isReported) {
        if (!list.Remove(this) && isReported) ReportNotListed(name);
    });
    PrintHarvestables(*this, "leaves");
    for (CategoryID category : Definition->Categories.Items())
        if (auto* list = Here().CategoryObjects.TryGetValue(category);
            list && !list->Remove(this) && !m_destroyedImmediately)
            ReportFault(ToString() + " is trying to remove itself from list for CategoryID " +
                        EnumText(category) + ", but it's not there.");
    auto* list = Here().DrawnObjectLists.TryGetValue(Definition);
    if (!list || !list->Remove(this)) ReportNotListed("a category list, or the category list wasn't found,");
}

int DrawnObject::GetObjectCountOfType(Ptr<MatchObjectDefinition> definition) {
    const auto* list = Here().DrawnObjectLists.TryGetValue(definition);
    return list ? list->Count() : 0;
}
Ref<DrawnObject> DrawnObject::FindOfType(Ptr<MatchObjectDefinition> definition) {
    const auto* list = definition ? Here().DrawnObjectLists.TryGetValue(definition) : nullptr;
    return list && !list->IsEmpty() ? list->First() : nullptr;
}
List<Ref<DrawnObject>> DrawnObject::GetAllDrawnObjects() {
    List<Ref<DrawnObject>> all;
    for (const auto& list : Here().DrawnObjectLists) all.AddRange(list.value);
    return all;
}

// ---- On dead land ----

void DrawnObject::TryAddDeathComponents() {
    if (Definition->ImmuneToDeathComponent || Dead()) return;
    int level = 0;
    if (RequiresCellPlacement()) {
        if (m_metaCell) level = m_metaCell.GetAverageDeathLevel();
    } else if (Ref<Cell> cell = Board::Instance()->GetCell(Position2D()); cell && cell->Dead()) {
        level = cell->DeathComponent()->Level();
    }
    if (level == 0) return;
    Here().LivingDragonBreakables.Remove(this);
    DeathComponent = AddComponent<Component_FilledWithDeath>();
    DeathComponent->InitDeadLevel(level, m_root, false);
}

void DrawnObject::TryRemoveDeathComponents() {
    if (!Dead() || OnAnyDeadCell()) return;
    Ref<Component_FilledWithDeath> death = DeathComponent;
    DeathComponent = nullptr;
    death->RemoveAllDeathComponents();
    if (Definition->DragonBreakable) Here().LivingDragonBreakables.Add(this);
    TryAddTapArrow();
    FCUtils::ReportChest("get", this);
    if (HasCustomLoot()) m_customLootBundle->TriggerChanged();
    GoalManager::HaveObjects(this);
    S().OnBecomeAlive.CallEach("OnBecomeAlive", this);
}

void DrawnObject::NeighborCellJustRevived(Ref<Cell>) {
    CustomCalls::Run(Definition->Event_AdjacentTileRestored, this);
}

// ---- Its end ----

void DrawnObject::OnDestroy() {
    if (didDestroyComponent) return;
    m_onDestroyCalled = true;
    if (Game::S().IsChangingScenes || App::IsQuitting() || !m_initialized || !HasSavablePosition()) return;
    if (m_destroyedProperly) {
        const auto* alike = Here().DrawnObjectLists.TryGetValue(Definition);
        if (!alike || !alike->Contains(this)) return;
        ReportFault(
            fmt::format("PROBLEM: DrawnObject has been destroyed properly, but is still in its category "
                        "lists. Did we somehow skip calling DestroyDrawnObject()? {} {}",
                        PrefabName, m_guid));
        return RemoveFromCategoryLists();
    }
    LogError(fmt::format("DrawnObject 已经被移除, 但是DestroyDrawnObject()方法并没有被调用 {} Guid:{}",
                         PrefabName, m_guid));
    RemoveFromCategoryLists();
}

// ---- What others ask ----

bool DrawnObject::Verify(const Ref<DrawnObject>& object) {
    if (object) return true;
    ReportFault(
        "Error: DrawnObject has been destroyed (gameobject is null), but something is attempting to access "
        "it with DrawnObject.Verify().");
    return false;
}
std::string DrawnObject::ToString() const {
    return (Definition ? Definition->PrefabName : PrefabName) + "_" + std::to_string(m_guid);
}
int DrawnObject::CompareTo(const DrawnObject& other) const {
    int own = Definition->CollectionBookSortOrder, others = other.Definition->CollectionBookSortOrder;
    return own < others ? -1 : own > others;
}
bool DrawnObject::IsMergeableFromDragonBookUI() {
    return IsInASelectableState() && MayBeTaken() && !IsBusy();
}
bool DrawnObject::RequiresCellPlacement() const {
    return OriginalDefinition ? OriginalDefinition->RequiresCellPlacement : _requiresCellPlacement;
}
bool DrawnObject::HasCategory(CategoryID category) const {
    return Definition && Definition->HasCategory(category);
}
bool DrawnObject::HasCustomLoot() const {
    return m_customLootBundle && m_customLootBundle->HasLoot();
}
Shared<LootBundle> DrawnObject::CustomLootBundle() {
    if (!m_customLootBundle) m_customLootBundle = Make<LootBundle>();
    return m_customLootBundle;
}
float DrawnObject::Strength() const {
    return Definition->UsesDynamicStrength ? m_dynamicStrength : Definition->Strength;
}
void DrawnObject::SetStrength(float strength) {
    if (!Definition->UsesDynamicStrength)
        return ReportFault(
            "Trying to set dynamic Strength value on an object that doesn't use dynamic strength: " +
            ToString());
    m_dynamicStrength = strength;
}
Ref<Being> DrawnObject::AsBeing() const {
    return dynamic_cast<Being*>(const_cast<DrawnObject*>(this));
}
Ref<Monster> DrawnObject::AsMonster() const {
    return dynamic_cast<Monster*>(const_cast<DrawnObject*>(this));
}
Ref<Enemy> DrawnObject::AsEnemy() const {
    return dynamic_cast<Enemy*>(const_cast<DrawnObject*>(this));
}
Ref<Level> DrawnObject::CurrentLevel() {
    return Game::S().CurrentLevel;
}

Vector3 DrawnObject::RootPosition() const {
    return m_root ? m_root->Position() : Vector3();
}
Vector3 DrawnObject::DrawnObjectPosition() const {
    Vector3 offset = m_localPositionAnimTarget ? m_localPositionAnimTarget->LocalPosition() : Vector3();
    return {X() + offset.x, Y() + offset.y, Z()};
}
Ref<Renderer> DrawnObject::Renderer() const {
    if (!m_renderer) m_renderer = GetComponentInChildren<::Renderer>();
    return m_renderer;
}
Bounds DrawnObject::DrawnBounds() const {
    if (Ref<::Renderer> renderer = Renderer()) return renderer->WorldBounds();
    Vector3 place = GetNode()->Position();
    return {place, place};
}
