// The one factory for objects, and the ways in which new ones get onto the board.
#include <fmt/format.h>
#include <algorithm>

#include "board/camera/CameraManager.h"
#include "board/grid/Board.h"
#include "board/grid/Cell.h"
#include "core/app/DEBUG.h"
#include "core/app/Faults.h"
#include "core/game/Game.h"
#include "core/objects/Globals.h"
#include "devtools/DebugPrint.h"
#include "engine/core/Log.h"
#include "engine/core/Scene.h"
#include "engine/motion/Tweens.h"
#include "engine/platform/CrashReports.h"
#include "engine/platform/Device.h"
#include "foundation/logging/LoggerManager.h"
#include "fx/motion/Component_BaseAnimTween.h"
#include "fx/motion/Component_LocalPositionFixer.h"
#include "fx/motion/Tween.h"
#include "level/Level.h"
#include "loot/LootAdsDefinition.h"
#include "loot/LootBundle.h"
#include "loot/LootOrb.h"
#include "loot/LootTable.h"
#include "objects/behaviours/Component_NGUI_DrawnObjectIcon.h"
#include "objects/merge/DrawnObject.h"
#include "objects/merge/FCUtils.h"
#include "objects/merge/MatchObjectDefinition.h"
#include "objects/merge/ObjectAnim.h"
#include "save/records/ObjectRecords.h"

namespace {
using Kind = Ptr<MatchObjectDefinition>;

/// The replacement for things that may not appear here.
Kind RollReplacement() {
    Ptr<LootTable> table =
        LootTable::GetLoot_CreateIfNecessary(LootTable::k_LOOT_FOR_HOME_EGG_PROXY_BELOW_MIN_DP);
    return table ? MatchObjectDefinition::Find(table->DropPrefab()) : nullptr;
}

/// Tells the log server about some rare things that players gain.
void LogIfRare(const std::string& name, CreateReason reason) {
    constexpr std::string_view rare[] = {
        "Camp_2022_ValentineBag_1",      "Camp_2022_ValentineBag_2",
        "Camp_2022_ValentineBag_3",      "DovazuzBloomBag",
        "ItemLimit_2022_ValentineBag_1", "ItemLimit_2022_ValentineBag_2",
        "ItemLimit_2022_ValentineBag_3",
    };
    if (reason > CreateReason::DailyReward || Game::S().GameState != GameStateID::InLevel ||
        std::ranges::find(rare, name) == std::end(rare))
        return;
    std::string place = Game::InAwayLevel() ? " - " + Game::S().CurrentLevel->ID : " - Home ";
    std::string line = fmt::format("生成特殊物品{} log - 游戏状态:{}{}途径:{} ", name,
                                   EnumText(Game::S().GameState), place, EnumText(reason));
    if (reason == CreateReason::Default) line += StackText();  // nobody gave a reason
    LoggerManager::Logger().Debug(line, LoggerManager::NetWorkEventID);
    if (Build::IsDevelopment()) LogError(line);
}

Ref<DrawnObject> ObjectIn(const Ref<Node>& node) {
    return node ? node->GetComponentInChildren<DrawnObject>(true) : nullptr;
}
}  // namespace

Ptr<MatchObjectDefinition> DrawnObject::ChooseLevelEgg() {
    const List<std::string>& names = Board::Instance()->LevelEggPrefabNames;
    Kind egg = names.IsEmpty() ? Game::S().CurrentLevel->Data.GetRandomEggRewardDef()
                               : MatchObjectDefinition::Find(Globals::RandomElement(names));
    if (!egg) egg = MatchObjectDefinition::Find(Globals::k_DEFAULT_EGG);
    bool isAway = Game::InAnEventArea() || Game::InAChallengeArea();
    if (!egg || egg->LEVEL_EGG_HomeProxy.empty() || !(Game::InAHomeArea() || isAway)) return egg;
    int power = Here().TotalDragonPower, needed = egg->LEVEL_EGG_Proxy_MinDragonPower;
    if (power < needed || isAway) return RollReplacement();
    bool isStrong = power >= ToInt(Globals::k_minDragonPowerMultiplierToDropT2ProxyChest() * float(needed));
    bool isBetter = !egg->LEVEL_EGG_HomeProxy_Tier2.empty() && isStrong &&
                    Globals::Chance(Globals::k_chanceOfTier2HomeEggProxyChest);
    return MatchObjectDefinition::Find(isBetter ? egg->LEVEL_EGG_HomeProxy_Tier2 : egg->LEVEL_EGG_HomeProxy);
}

Ref<DrawnObject> DrawnObject::Create(const std::string& prefabName, CreateReason reason) {
    if (prefabName.empty()) {
        ReportFault("Tried to create drawnObject with null prefab!");
        return nullptr;
    }
    Kind kind =
        prefabName == Globals::k_LEVEL_EGG ? ChooseLevelEgg() : MatchObjectDefinition::Find(prefabName);
    if (kind && Game::InAnEventArea() && reason != CreateReason::ForNGUI &&
        kind->HasCategory(CategoryID::NotInEvents))
        kind = RollReplacement();
    if (!kind) {
        LogError(fmt::format("DrawnObject Create[{0}]失败,matchObjectDefinition=null 道具表里没有该道具[{0}]",
                             prefabName));
        return nullptr;
    }
    Ref<Node> node = Globals::CreateFromPrefab(kind->PrefabName);
    if (node) LogIfRare(kind->PrefabName, reason);
    Ref<DrawnObject> object = ObjectIn(node);
    if (!object) {
        LogError("DrawnObject Create[" + prefabName +
                 (node ? "]失败,componentInChildren=null" : "]失败,Prefab=null"));
        Destroy(node);
        return nullptr;
    }
    object->Definition = object->OriginalDefinition = kind;
    object->PrefabName = kind->PrefabName;
    return object;
}

Ref<DrawnObject> DrawnObject::CreateAtPointAndSwoopToFreeCell(const std::string& prefabName, Vector2 point,
                                                              CreateReason reason, Ref<DrawnObject> lootOrb) {
    if (prefabName.empty()) {
        ReportFault(
            "Trying to create a null prefab, most likely from requesting a prefab for an malformed ID.");
        return nullptr;
    }
    if (prefabName == Globals::k_LEVEL_EGG) {  // a loot orb must hold the egg itself
        Kind egg = ChooseLevelEgg();
        return egg ? CreateAtPointAndSwoopToFreeCell(egg->PrefabName, point, reason, lootOrb) : nullptr;
    }
    Kind kind = MatchObjectDefinition::Find(prefabName);
    if (kind && Board::Instance()->BoardTooFullFor(kind) && lootOrb) {
        LootOrb::AddTreasure(lootOrb, prefabName);
        return lootOrb;
    }
    Ref<DrawnObject> object;
    if (!kind)
        object = LootOrb::Create(prefabName, CreateReason::Default);
    else if (Board::Instance()->BoardTooFullFor(kind))
        object = LootOrb::Create(prefabName, reason);
    else
        object = Create(prefabName, reason);
    if (!object) return nullptr;
    object->SetRootPosition(point);
    ObjectAnim::PlayNewObjectAppear(object);
    object->CreateMatchParticles();
    Globals::SwoopDropToFreeMetaCell(object);
    return object;
}

Ref<DrawnObject> DrawnObject::CreateInFreeCell(const std::string& prefabName,
                                               const FreeCellOptions& options) {
    Kind kind = MatchObjectDefinition::Find(prefabName);
    Ref<Board> board = Board::Instance();
    Vector2 center =
        options.searchCenter ? *options.searchCenter : CameraManager::Instance()->ScreenCenterWorldCoords();
    MetaCell place;
    if (kind && kind->RequiresCellPlacement) {
        int width = kind->WidthInTiles, height = kind->HeightInTiles;
        MetaCellSearch search{.width = width, .height = height, .anchor = center};
        MetaCell middle = board->GetMetaCell_CenteredOn(center, width, height);
        place = middle ? board->GetEmptyMetaCellNear(middle, search) : board->GetMetaCellNear(search);
    }
    bool hasRoom = kind && !board->BoardTooFullFor(kind) && (place || !kind->RequiresCellPlacement);
    Ref<DrawnObject> object;
    if (!hasRoom || options.forceLootOrb) {
        if (!options.allowLootOrb) return nullptr;
        object = LootOrb::Create(prefabName, options.reason);
        if (!object) return nullptr;
        object->SetRootPosition(center);
        ObjectAnim::PlayNewObjectAppear(object);
        Globals::SwoopDropToFreeMetaCell(object);
        return object;
    }
    object = Create(prefabName, options.reason);
    if (!object) return nullptr;
    if (place) {
        object->SetRootPosition(place.Center);
        object->OccupyMetaCell(place);
    } else if (Ref<Cell> cell = board->GetRandomLivingCell(true)) {
        object->SetRootPosition(cell->Center());
    }
    ObjectAnim::PlayNewObjectAppear(object);
    object->AttachParticles(options.particlesPrefab, options.particleZPush);
    if (options.shakeCameraVerticalImpact) Tween::ShakeCamera_VerticalImpact();
    FCUtils::ReportChest("get", object);
    return object;
}

void DrawnObject::CreateAtPointAndSwoopToFreeCell(const LootAdsDefinition& group, Vector2 point) {
    LootAdsDefinition::Drawn drawn = group.Prob();
    if (!drawn) return;
    List<SaveData_DrawnObject> records;
    for (const auto& item : *drawn)
        for (int left = item.value; left > 0; --left)
            if (Kind kind = MatchObjectDefinition::Find(item.key))
                records.Add(Create_SaveData(kind, CreateReason::Default));
    if (records.IsEmpty()) return;  // otherwise the empty orb would fill itself
    Ref<DrawnObject> orb = LootOrb::Create(records, CreateReason::Default);
    if (!orb) return;
    orb->m_restingScale = orb->m_restingScale * 1.5f;
    orb->GetNode()->SetLocalScale(orb->m_restingScale);
    orb->SetRootPosition(point);
    Globals::SwoopDropToFreeMetaCell(orb);
}

Ref<DrawnObject> DrawnObject::CreateAndSwoopAndSetCustomLootBundle(const std::string& prefabName,
                                                                   Vector2 point, const std::string& loot,
                                                                   const FreeCellOptions& options) {
    Ref<DrawnObject> object = Create(prefabName, CreateReason::Default);
    if (!object) return nullptr;
    object->CustomLootBundle()->AddLoot(loot);
    object->SetRootPosition(point);
    ObjectAnim::PlayNewObjectAppear(object);
    object->CreateMatchParticles();
    Globals::SwoopDropToFreeMetaCell(object);
    object->AttachParticles(options.particlesPrefab, options.particleZPush);
    if (options.shakeCameraVerticalImpact) Tween::ShakeCamera_VerticalImpact();
    FCUtils::ReportChest("get", object);
    return object;
}

void DrawnObject::AttachParticles(const std::string& particlesPrefab, float particleZPush) {
    if (particlesPrefab.empty()) return;
    if (Ref<Node> particles =
            Globals::CreateFromPrefabAt(particlesPrefab, {Position2D(), GetProperZDepth() + particleZPush}))
        particles->SetParent(m_root);
}

// ---- Stand-ins for kinds that the game no longer knows ----

Ptr<MatchObjectDefinition> DrawnObject::GetTemporaryObjectDef(int width, int height) {
    return MatchObjectDefinition::Find(fmt::format("Temporary_Object_{}x{}", width, height));
}

Ref<DrawnObject> DrawnObject::CreateTemporaryObject(const std::string& prefabName, int width, int height,
                                                    Kind originalDefinition) {
    Kind temporary = GetTemporaryObjectDef(width, height);
    Ref<DrawnObject> object =
        temporary ? ObjectIn(Globals::CreateFromPrefab(temporary->PrefabName)) : nullptr;
    if (!object) return nullptr;
    LogError("不应该触发的方法 CreateTemporaryObject:" + prefabName);
    object->SetAsTemporary(prefabName, temporary, originalDefinition);
    return object;
}

void DrawnObject::SetAsTemporary(const std::string& prefabName, Kind temporary, Kind original) {
    IsTemporary = true;
    Definition = temporary;
    OriginalDefinition = original;
    PrefabName = original ? std::string(original->PrefabName) : prefabName;
}

Ref<DrawnObject> DrawnObject::SwapWithOriginal() {
    if (!IsTemporary) return nullptr;
    std::string name = OriginalDefinition ? std::string(OriginalDefinition->PrefabName) : PrefabName;
    Kind original = MatchObjectDefinition::Find(name);
    auto refuse = [](std::string_view type, const std::string& problem) {
        LogError(fmt::format("{}: {}", type, problem));
        CrashReports::Custom(type, problem, StackText());
        return nullptr;
    };
    if (name.empty()) return refuse("ObjectDefinitionMissing", "We have no idea what this object is");
    if (Dead()) return refuse("InvalidSwap", "We are trying to swap a dead object: " + name);
    if (IsIcon && !_iconOptions.container)
        return refuse("InvalidSwap", "We don't support swapping TapVisualiser objects: " + name);
    if (!original)
        return refuse("ObjectDefinitionMissing",
                      "We are trying to swap temp without having the original definition: " + name);
    if (IsIcon) {
        IconOptions options = _iconOptions;
        options.container->CleanDrawn();
        return CreateIcon_ForNGUI(name, options);
    }
    if (original->IsSameSize(*Definition)) {
        SaveData_DrawnObject record = GetSaveDataObject();
        Ref<DrawnObject> back = DestroyAndReplaceWith(original, false);
        if (back) back->InitFromSaveData(record);
        return back;
    }
    Ref<DrawnObject> orb = LootOrb::CreateFromInstance(this);
    DestroyDrawnObject(DeathReasonID::Replaced);
    return orb;
}

Ref<DrawnObject> DrawnObject::DestroyAndReplaceWith(Kind definition, bool wasConstructed) {
    if (definition->WidthInTiles > Definition->WidthInTiles ||
        definition->HeightInTiles > Definition->HeightInTiles) {
        ReportFault("A drawn object (" + Definition->EnglishName +
                    ") is trying to replace is trying to replace itself with one that has a larger "
                    "grid footprint in at least one dimension (" +
                    definition->EnglishName + ")");
        return nullptr;
    }
    Vector2 place = Position2D();
    Ref<DrawnObject> created = Create(definition->PrefabName, CreateReason::Default);
    if (!created) return nullptr;
    created->m_justBuilt = wasConstructed;
    MetaCell footprint;
    if (created->RequiresCellPlacement()) {
        footprint = m_targetMetaCell ? m_targetMetaCell : m_metaCell;
        if (!definition->IsSameSize(*Definition) || !footprint)
            footprint = Board::Instance()->GetMetaCell_CenteredOn(footprint ? footprint.Center : place,
                                                                  definition->WidthInTiles,
                                                                  definition->HeightInTiles, true);
    }
    DestroyDrawnObject(DeathReasonID::Replaced);
    created->SetRootPosition(footprint ? footprint.Center : place);
    // One that was in the air may come down on top of others.
    if (footprint && footprint.Occupied())
        Globals::SwoopDropToFreeMetaCell(created);
    else if (footprint)
        created->OccupyMetaCell(footprint);
    ObjectAnim::PlayNewObjectAppear(created);
    created->CreateMatchParticles();
    created->PlayMatchCreatedSound();
    return created;
}

// ---- Icons ----

Ref<DrawnObject> DrawnObject::CreateIcon_ForInWorld(const std::string& prefabName) {
    Ref<DrawnObject> icon = MatchObjectDefinition::Find(prefabName)
                                ? Create(prefabName, CreateReason::IconForWorld)
                                : CreateTemporaryObject(prefabName, 1, 1, nullptr);
    if (icon) icon->InitAsIcon({});
    return icon;
}

Ref<DrawnObject> DrawnObject::CreateIcon_ForNGUI(const std::string& prefabName, const IconOptions& options) {
    Ref<Node> container = options.container->GetNode();
    List<Ref<DrawnObject>> shown = container->GetComponentsInChildren<DrawnObject>(true);
    if (shown.Count() > 1)
        ReportFault(
            "There are multiple Drawn Objects under an NGUI_DrawnObjectIcon! Including this first one: " +
            shown.First()->ToString());
    if (!shown.IsEmpty() && shown.First()->PrefabName == prefabName) return shown.First();
    options.container->CleanDrawn();
    Ref<DrawnObject> icon = MatchObjectDefinition::Find(prefabName)
                                ? Create(prefabName, CreateReason::ForNGUI)
                                : CreateTemporaryObject(prefabName, 1, 1, nullptr);
    if (!icon) return nullptr;
    icon->InitAsIcon(options);
    if (icon->m_baseAnimComponent) icon->AddComponent<Component_LocalPositionFixer>();
    if (options.removeParticleSystems) Globals::RemoveAllParticleSystemsFrom(icon->m_root);
    Globals::RemoveShadows(icon);
    if (options.changeSortingLayer)
        Globals::SetSortingLayerOnAll(icon->m_root, options.sortingLayer, options.sortOrderRemapType,
                                      options.mask);
    icon->Icon_SuperRootForAnchor = Node::Create("SuperRootForAnchor", container);
    icon->Icon_SuperRootForAnchor->SetLocalPosition({0, 0, -1});
    icon->m_root->SetParent(icon->Icon_SuperRootForAnchor);
    icon->Icon_SuperRootForAnchor->SetLayerInTree(container->Layer());
    options.container->AttachDrawnObject(icon, options.anchorToBottomOfBounds, options.renderQueueModifier);
    return icon;
}

void DrawnObject::DestroyDrawnObject_UI_Icon() {
    DebugPrint(&DEBUG::PrintObjectDestruction, "Destroyed icon: {0} [{1}]", ToString(), m_guid);
    ObjectAnim::StopTweensOn(this);
    Here().GuidMap.Remove(m_guid);
    m_destroyedProperly = true;
    Ref<Node> top = Icon_SuperRootForAnchor ? Icon_SuperRootForAnchor : m_root;
    top->SetActive(false);
    Destroy(top);
}
