// Objects as records, and back.
#include <fmt/format.h>

#include <algorithm>
#include <cmath>

#include "core/app/DEBUG.h"
#include "core/app/Faults.h"
#include "core/objects/Globals.h"
#include "core/services/ZoServices.h"
#include "devtools/DebugPrint.h"
#include "loot/LootBundle.h"
#include "loot/LootOrb.h"
#include "objects/behaviours/OnTapBehaviorDefinition.h"
#include "objects/behaviours/WatchVideoAds.h"
#include "objects/merge/DrawnObject.h"
#include "objects/merge/ISavedPart.h"
#include "objects/merge/MatchObjectDefinition.h"
#include "save/records/ObjectRecords.h"
#include "worldmap/discoveries/Menu_ItemsDiscovered.h"

using Kind = Ptr<MatchObjectDefinition>;

// ---- Into a record ----

bool DrawnObject::ShouldSaveToLevelFile() const {
    return ShouldSave();
}

List<Ref<DrawnObject>> DrawnObject::GetSaveList() {
    List<Ref<DrawnObject>> saved;
    for (const auto& kind : Here().DrawnObjectLists)
        for (const Ref<DrawnObject>& object : kind.value) {
            if (!object)
                ReportFault("An object of the lists is gone: " + kind.key->PrefabName);
            else if (object->ShouldSaveToLevelFile())
                saved.Add(object);
        }
    return saved;
}

std::vector<SaveData_DrawnObject> DrawnObject::GetSaveDataForAllDrawnObjects() {
    std::vector<SaveData_DrawnObject> records = Here().UnplacedRecords;
    List<Ref<DrawnObject>> saved = GetSaveList();
    DebugPrint(&DEBUG::PrintSaveLoadMessages, "SAVE: Getting Save List > {0}", saved.Count());
    records.reserve(size_t(saved.Count()));
    for (const Ref<DrawnObject>& object : saved) records.push_back(object->GetSaveDataObject());
    return records;
}

SaveData_DrawnObject DrawnObject::GetSaveDataObject() {
    // A stand-in for a kind that the game no longer knows is saved as the real thing.
    const Kind kind = OriginalDefinition;
    SaveData_DrawnObject record;
    record.m_guid = m_guid;
    record.m_prefabName = kind ? std::string(kind->PrefabName) : PrefabName;
    record.m_version = Definition->version;
    record.m_widthInTiles = kind ? kind->WidthInTiles : WidthCell;
    record.m_heightInTiles = kind ? kind->HeightInTiles : HeightCell;
    record.m_requiresCellPlacement = RequiresCellPlacement();
    record.m_exists_position = HasSavablePosition();
    if (record.m_exists_position) {
        // Flying objects are saved at their target: they may start far out of sight.
        Vector2 place = m_metaCell && RequiresCellPlacement()                    ? m_metaCell.Center
                        : _matchState == MatchStateID::SwoopingToOffGridLocation ? m_offGridSwoopTarget
                                                                                 : Position2D();
        record.m_position = {place, Z()};
    }

    record.m_exists_tapsLeft = kind && kind->NumTaps.Max > 0;
    record.m_tapsLeft = m_tapsLeft;
    record.m_startingTaps = m_startingTaps;
    record.m_onTapCostPaid = m_onTapCostPaid;
    if (kind && kind->TapBehavior && kind->TapBehavior->RechargesTaps != 0) {
        if (kind->TapBehavior->UseRealTime) {
            record.m_nextTapRechargeStamp = NextTapRechargeStamp;
        } else if (m_tapRechargeTimer) {
            record.m_exists_tapRechargeTimer = true;
            record.m_tapRechargeTimer = m_tapRechargeTimer->GetSaveDataObject();
        }
    }
    record.m_exists_harvestCharges = !kind || kind->HarvestIsExhaustible();
    record.m_harvestChargesLeft = m_harvestChargesLeft;
    record.m_startingHarvestCharges = m_startingHarvestCharges;
    if (kind && kind->DiesAfterTimeout() && !m_deathTimer) m_deathTimer.emplace(*kind->LifetimeRange);
    record.m_exists_deathTimer = m_deathTimer && (!kind || kind->DiesAfterTimeout());
    if (record.m_exists_deathTimer) record.m_deathTimerData = m_deathTimer->GetSaveDataObject();
    record.m_adsLeftCount = adsLeftCount;
    record.m_adsRefreshTime = adsRefreshTime;

    if (HasCustomLoot()) {
        record.m_exists_customLootBundle = true;
        record.m_customLootData = m_customLootBundle->GetSaveDataObject();
    }
    record.m_exists_spawnChargesLeft = spawnComponentExists;
    record.m_spawnChargesLeft = m_spawnChargesLeft;
    record.m_exists_dynamicStrength = !kind || kind->UsesDynamicStrength;
    record.m_dynamicStrength = m_dynamicStrength;

    record.m_hp = HP;
    record.m_isBeingCarried = _matchState == MatchStateID::BeingCarried;
    record.m_wasDeadWhenSaved = Dead();
    record.m_bringHomeType = bringHomeType;
    record.m_giftItemId = giftItemId;
    record.Inactivation = _IsInactivation;
    record.m_deathLootCreated = DeathLootCreated;
    record.m_lockMode = IsLockMode;
    ISavedPart::SaveAll(*this, record);
    if (kind && record.m_exists_position)
        record.m_position = Globals::WideLevelBoundsCheck(kind, record.m_position);
    return record;
}

SaveData_DrawnObject DrawnObject::Create_SaveData(Kind definition, CreateReason reason) {
    Ref<DrawnObject> object = Create(definition->PrefabName, reason);
    if (!object) return {};
    object->SetRootPosition({0, 0});
    object->IsOnlyARecord = true;
    object->MainInitialization();
    Menu_ItemsDiscovered::TryItemDiscovered(definition);
    SaveData_DrawnObject record = object->GetSaveDataObject();
    object->DestroyDrawnObject_Immediate(object->m_deathReason);
    return record;
}

// ---- Out of a record ----

Ref<DrawnObject> DrawnObject::LoadFromSave_Entity(const SaveData_DrawnObject& record,
                                                  bool droppedFromInstanceLoot) {
    if (record.m_prefabName.empty()) {
        ReportFault("Save file contains prefab that no longer exists: ");
        return nullptr;
    }
    Ref<DrawnObject> object = Create(record.m_prefabName, CreateReason::FromSave);
    if (object) {
        object->DroppedFromInstanceLoot = droppedFromInstanceLoot;
    } else {
        LogError("找不到物品定义 " + record.m_prefabName);
        if (record.m_widthInTiles > 0 && record.m_heightInTiles > 0)
            object = CreateTemporaryObject(record.m_prefabName, record.m_widthInTiles, record.m_heightInTiles,
                                           MatchObjectDefinition::Find(record.m_prefabName));
        // Nothing can stand in for it: a loot orb keeps the record until the game knows it again.
        if (!object) return LootOrb::CreateFromRecord(record);
    }
    try {
        object->InitFromSaveData(record);
    } catch (...) {
        object->DestroyDrawnObject_Immediate(DeathReasonID::Error);  // half made; the caller keeps the record
        throw;
    }
    return object;
}

void DrawnObject::InitFromSaveData(const SaveData_DrawnObject& record) {
    LoadedFromSave = true;
    m_guid = record.m_guid;
    if (m_guid == k_NO_GUID) {
        LogError("Failed to import DrawnObject guid: '" + record.LocalId() +
                 "' -- user data is probably corrupted!");
        ResetToNewGuid();
    }
    _IsInactivation = record.Inactivation;
    bringHomeType = record.m_bringHomeType;
    giftItemId = record.m_giftItemId;
    DeathLootCreated = record.m_deathLootCreated;
    Killed = record.m_hp == 0 && Definition->StartingHP > 0;
    IsLockMode = record.m_lockMode;
    ReloadFromSavedOldVersion = record.m_version < Definition->version;
    const Kind kind = OriginalDefinition;
    bool isWhole = !ReloadFromSavedOldVersion;
    if (isWhole) {
        WidthCell = kind ? kind->WidthInTiles : record.m_widthInTiles;
        HeightCell = kind ? kind->HeightInTiles : record.m_heightInTiles;
        _requiresCellPlacement = kind ? kind->RequiresCellPlacement : record.m_requiresCellPlacement;
        PrefabName = record.m_prefabName;
    }
    AddToGuidMap();
    if (record.m_exists_position) {
        Kind bounded = isWhole ? kind : Definition;
        Vector3 place = record.m_position;
        if (bounded) place = Globals::WideLevelBoundsCheck(bounded, place);
        SetRootPosition(place);
    }
    if (isWhole) LoadUsesFromSave(record);
    // Its contents, its value and what was paid for belong to the player, whatever became of its kind.
    m_onTapCostPaid = record.m_onTapCostPaid;
    if (record.m_exists_dynamicStrength && (IsTemporary || Definition->UsesDynamicStrength))
        m_dynamicStrength = record.m_dynamicStrength;
    if (record.m_exists_customLootBundle) {
        if (m_customLootBundle)
            ReportFault(
                "Loading a custom loot bundle from save file, but this object already has a loot bundle. Is "
                "that okay? --> " +
                GetNode()->Name());
        else
            m_customLootBundle = Make<LootBundle>(record.m_customLootData);
    }
    ISavedPart::LoadAll(this, record);
    if (record.m_isBeingCarried) {
        SetMatchState(MatchStateID::BeingCarried);
        WakeUp();
    }
    WasDeadWhenSaved = record.m_wasDeadWhenSaved;
    MakeImmuneToDeathOnCreation = MakeImmuneToDeathOnCreation && !WasDeadWhenSaved;
    MainInitialization();
}

/// Restores what it has left: taps, charges, time and hit points.
void DrawnObject::LoadUsesFromSave(const SaveData_DrawnObject& record) {
    const Kind kind = OriginalDefinition;
    adsLeftCount = record.m_adsLeftCount;
    adsRefreshTime = record.m_adsRefreshTime;
    WatchVideoAds::RenewFilms(*this);
    // Ornaments in older saves have lost their taps.
    bool hasTaps = record.m_exists_tapsLeft && !(_IsInactivation && record.m_startingTaps == 0);
    if (hasTaps || !kind) {
        m_tapsLeft = record.m_tapsLeft;
        m_startingTaps = record.m_startingTaps;
    } else {
        m_tapsLeft = m_startingTaps = kind->NumTaps.Random();
    }
    if (Definition->TapBehavior && Definition->TapBehavior->RechargesTaps != 0 && !_IsInactivation)
        LoadChargeTimeFromSave(record, IsTemporary);

    if (record.m_exists_harvestCharges && (!kind || kind->HarvestIsExhaustible())) {
        m_harvestChargesLeft = record.m_harvestChargesLeft;
        m_startingHarvestCharges = record.m_startingHarvestCharges;
    } else if (kind && kind->HarvestIsExhaustible()) {
        m_harvestChargesLeft = m_startingHarvestCharges = kind->HarvestCharges;
    }
    if (kind && kind->DiesAfterTimeout()) {
        m_deathTimer.emplace(*kind->LifetimeRange);
        if (record.m_exists_deathTimer) m_deathTimer->InitFromSaveData(record.m_deathTimerData);
    }
    if (record.m_exists_spawnChargesLeft) {
        spawnComponentExists = true;
        m_spawnChargesLeft = record.m_spawnChargesLeft;
    }
    // Back then, its kind may have had no hit points.
    HP = record.m_hp < 0 ? float(Definition->StartingHP) : record.m_hp;
}

/// Taps that are due by the clock have come back in the meantime.
void DrawnObject::LoadChargeTimeFromSave(const SaveData_DrawnObject& record, bool isTemporary) {
    const OnTapBehaviorDefinition& taps = *Definition->TapBehavior;
    if (!taps.UseRealTime) {
        if (!record.m_exists_tapRechargeTimer) return TryRechargeTap();
        m_tapRechargeTimer.emplace(record.m_tapRechargeTimer);
        if (!isTemporary) m_tapRechargeTimer->SetOriginalTime(float(taps.RechargeTapEveryNSeconds));
        return;
    }
    int64_t next = record.m_nextTapRechargeStamp, now = ZoServices::Now();
    if (next <= 0) return TryRechargeTap();
    int64_t interval = std::max<int64_t>(ToInt(taps.RechargeTapEveryNSeconds), 1), late = now - next;
    // Never longer than that, in case the clock was set back.
    if (late <= 0) return ContinueRechargeTap(float(std::min(-late, interval)));
    int64_t charged = m_tapsLeft + late / interval + 1;
    m_tapsLeft = int(std::min<int64_t>(charged, Definition->TapRechargeMax));
    if (m_tapsLeft < Definition->TapRechargeMax) ContinueRechargeTap(float(interval - late % interval));
}
