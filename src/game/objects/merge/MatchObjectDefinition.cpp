#include "objects/merge/MatchObjectDefinition.h"

#include <fmt/format.h>

#include "board/grid/Board.h"
#include "board/grid/Cell.h"
#include "core/app/DEBUG.h"
#include "core/app/FablecrestAppConfig.h"
#include "core/app/Faults.h"
#include "core/game/Game.h"
#include "core/game/TableValues.h"
#include "core/objects/Globals.h"
#include "data/RowReader.h"
#include "devtools/DebugPrint.h"
#include "engine/core/Log.h"
#include "engine/core/Text.h"
#include "engine/core/Waits.h"
#include "engine/text/Localization.h"
#include "loot/LootTable.h"
#include "objects/behaviours/Component_Spawner.h"
#include "objects/behaviours/OnTapBehaviorDefinition.h"
#include "objects/merge/DiscoveryChain.h"
#include "objects/merge/DrawnObject.h"
#include "objects/merge/MatchRecipe.h"
#include "objects/merge/ObjectAnim.h"
#include "objects/merge/Rarity.h"
#include "save/records/ProgressRecords.h"
#include "text/LanguageManager.h"

using Definition = MatchObjectDefinition;

Definition::MatchObjectDefinition() = default;
Definition::~MatchObjectDefinition() = default;
Definition::Statics& Definition::S() {
    return Static<Statics>();
}

// ---- The table ----

/// Columns are required if even their empty cells count; other columns then leave the value as it is.
void Definition::Describe(Fields<Definition>& fields) {
    using D = Definition;
    fields.Require("Prefab", &D::PrefabName)
        .Require("iLvl", &D::ItemLevel)
        .Require("Can Drag", &D::Draggable)
        .Require("Can Select", &D::Selectable)
        .Require<&D::Strength>()
        .Require<&D::Saves>()
        .Require("Visible Level", &D::VisibleLevel)
        .Require("On Selected: Game Tip", &D::Selected_GameTip)
        .Require("Sort Order", &D::CollectionBookSortOrder)
        .Require("Dragon Power", &D::DragonPower)
        .Add("Tap Confirm?", &D::ConfirmOnTap)
        .Require("Key - Name", &D::m_locKey_Name)
        .Require("Key - Name - Plural", &D::m_locKey_NamePlural)
        .Add("Key - Desc", &D::m_locKey_Description)
        .Add("Key - Chain", &D::m_locKey_Chain)
        .Add("Key - Action", &D::m_locKey_Action)
        .Add("Key - Text2", &D::m_locKey_Text2)
        .Add("Tap Arrow?", &D::ShowTapArrowBeforeFirstTap)
        .Add("UI?", &D::IsUIKindOfObject)
        .Add("On Created: Dialog ID", &D::OnCreatedDialogID)
        .Add("Level Egg Home Proxy", &D::LEVEL_EGG_HomeProxy)
        .Add("LEHP_T2", &D::LEVEL_EGG_HomeProxy_Tier2)
        .Require("Creation Score", &D::CreationScore)
        .Add("Uses Dynamic Strength", &D::UsesDynamicStrength)
        .Add("Track Creation in Home Levels", &D::TrackCreationInHomeLevels)
        .Add("String Registers", &D::RegisterStrings)
        .Add("Float Register 2", &D::FloatRegister2)
        .Add("Float Register 3", &D::FloatRegister3)
        .Add("Is Egg", &D::IsEgg)
        .Add("Is Dead", &D::IsDeadThing)
        .Add("W", &D::WidthInTiles)
        .Add("H", &D::HeightInTiles)
        .Add("On Tap: Num Taps", &D::NumTaps)
        .Add("OnTap_UseJackpot", &D::TapUseJackpot)
        .Add("On Tap: Recharge Max", &D::TapRechargeMax)
        .Add("Rarity", &D::m_rarityID)
        .Add<&D::AdsCount>()
        .Add<&D::AdsCountBornEmpty>()
        .Add<&D::AdsLootID>()
        .Add<&D::AdsAutoDie>()
        .Add("BackCostGem", &D::bringHomeMagic)
        .Add("BackCostGold", &D::bringHomeGold)
        .Add("BackCostStone", &D::bringHomeStone)
        .Add("BackCostAds", &D::bringHomeAds)
        .Add("Ver", &D::version)
        .Add("Win Proxy", &D::WinProxyName)
        .Add("Trashable In Event", &D::m_preventTrashInEvent)
        .Add("SFX Unique Appear", &D::UniqueAppearSound)
        .Add("On Created: Custom Function", &D::Event_CreatedFunction)
        .Add("On Created: Custom Function Params", &D::Event_CreatedParams)
        .Add("GiftID", &D::GiftId)
        .Add("On Destroyed: Custom Function", &D::Event_DestroyedFunction)
        .Add("Adjacent Tile Restored Callback", &D::Event_AdjacentTileRestored)
        .Add("Chain Bonus Loot Drop", &D::ChainBonusLootName)
        .Add("Stores Currency Enum", &D::CurrencyTypeStored)
        .Add("Allow Drop Far Out Of Bounds", &D::CanDropFarOutOfBounds)
        .Add("On Creation: Keep At Birth Point", &D::KeepAtBirthPoint)
        .Add("On Created by Other Object: Spawn at Root", &D::SpawnAtSpawnersRoot)
        .Add("Immune to Death Component", &D::ImmuneToDeathComponent)
        .Add("Can Steal", &D::Stealable)
        .Add("On Tap: InterceptTap", &D::InterceptTapFunc)
        .Add("On Tap: InterceptTap Params", &D::InterceptTapFuncParams)
        .Add("OnWork:Data", &D::WorkID)
        .Add("OnWork:CompletionScript", &D::Event_WorkCompleteFunction)
        .Add("On Tap: Gem Cost", &D::OnTapGemCost)
        .Add("Dupe Chance", &D::m_dupeChance)
        .Add("Dupe Cost", &D::m_dupeCostGems)
        .Add("Event Dupe Chance", &D::m_eventDupeChance)
        .Add("Event Dupe Cost", &D::m_eventDupeCostGems)
        .Add("HP", &D::StartingHP)
        .Add("Destroyed VFX", &D::DieVFXPrefabName)
        .Add("Break: Breaks Into", &D::BreaksIntoName)
        .Add("Enemy Breakable", &D::EnemyBreakable)
        .Add("Dragon Breakable", &D::DragonBreakable)
        .Add("Break: Count Range", &D::BreakIntoCountRange)
        .Add<&D::ZPush>()
        .Add("Destroyed SFX", &D::DestroyedSound)
        .Add("Projectile ID: Basic Attack", &D::ProjectileDef_BasicAttack)
        .Add("Attack Initiation Range", &D::AttackInitiationRange)
        .Add("Attack Distance Range", &D::AttackDistanceRange)
        .Add("Defeated: Loot 1", &D::OnDefeated_Loot1Name)
        .Add("Defeated: Loot 2", &D::OnDefeated_Loot2Name)
        .Add("Defeated: Loot 2 Drop Count Range", &D::OnDefeated_Loot2CountRange)
        .Add("Lifetime Loot", &D::ExtraLootID)
        .Add("ExtraTime Range", &D::ExtraTime)
        .Add("Lifetime Range", &D::LifetimeRange)
        .Add("Insta-Death on Die", &D::InstaDeathOnDie)
        .Add("Lifetime / Tap / Harvest: On Die", &D::DeathLootName)
        .Add("Level End Loot Swap", &D::TransformOnLevelWinLootName)
        .Add("DAPL", &D::DisallowAsPrefabLoot)
        .Add("Harvest Loot", &D::HarvestLootName)
        .Add("Harvest Seconds", &D::HarvestSeconds)
        .Add("Harvest Charges", &D::HarvestCharges)
        .Add("Harvest Timeout Seconds", &D::HarvestTimeoutSeconds)
        .Add("Harvest Requires Dead Land", &D::HarvestRequiresDeadLand)
        .Add("Stop Home Harvest?", &D::PreventHomeAutonomyHarvest)
        .Add("On Harvest: Shrink", &D::ShrinkWithHarvest)
        .Add("On Tap:DontNeedConfirm", &D::DontNeedConfirm)
        .Add("Can Not Destruction", &D::CanNotDestruction);
}

namespace {
/// Columns that only count together, or in which an empty cell or a certain word has a special meaning.
struct MoreColumns {
    std::string type, hideInfo, spawnAnywhere, disableInactivation;
    std::optional<int> sellValue, eventSellValue, bringHomeCost, harvesters, destructionTime;
    CategoryID lastOfCategory = CategoryID::NONE;
    bool confirmSell = false, forceHome = false, isKnown = false;
    std::optional<bool> canSpawn, isOffGrid;
    std::optional<float> unlockHours, proxyPower;
    std::optional<std::vector<CategoryName>> categories;
    LootGroupName destructionLoot;
    int chainOrder = 0;

    static void Describe(Fields<MoreColumns>& fields) {
        using M = MoreColumns;
        fields.Add("Type", &M::type).Add("Hide Selection Info and Highlight", &M::hideInfo);
        fields.Add("RandomSpawnNearby", &M::spawnAnywhere).Add("InactivationX", &M::disableInactivation);
        fields.Add("Sell Value", &M::sellValue).Add("Event Sell Value", &M::eventSellValue);
        fields.Add("Confirm Sell?", &M::confirmSell);
        fields.Add("Stop Sell if Last of Category", &M::lastOfCategory);
        fields.Add("Bring Home Cost", &M::bringHomeCost).Add("Force Home?", &M::forceHome);
        fields.Add("Max Concurrent Harvesters", &M::harvesters).Add("Can Spawn Directly", &M::canSpawn);
        fields.Add("Off-Grid", &M::isOffGrid).Add("Unlock Hours", &M::unlockHours);
        fields.Add("Egg Proxy - Min DP", &M::proxyPower).Add("Categories", &M::categories);
        fields.Add("DestructionTime", &M::destructionTime).Add("DestructionLoot", &M::destructionLoot);
        fields.Add("Chain Order", &M::chainOrder).Add("Prediscovered?", &M::isKnown);
    }
};
}  // namespace

const FieldList& Definition::Columns() const {
    return FieldsOf<Definition>();
}

void Definition::RegisterColumns(std::string_view table) {
    RegisterTable<MoreColumns>(table);
    OnTapBehaviorDefinition::RegisterColumns(table);
    RegisterTable<SpawnBehaviorDefinition>(table);
}

void Definition::LoadRowBaseData(const ExcelRow& row) {
    for (const FieldInfo& field : Columns().All())
        if (field.required || (row.HasColumn(field.name) && row[field.name].HasValue()))
            ReadCell(row[field.name], *field.type, field.In(this));
    auto more = ReadRow<MoreColumns>(row);

    // Groups of columns that only count together.
    if (HarvestLootName.empty()) {
        HarvestSeconds = HarvestTimeoutSeconds = 0;
        HarvestCharges = 0;
        HarvestRequiresDeadLand = PreventHomeAutonomyHarvest = ShrinkWithHarvest = false;
    }
    if (more.sellValue) {
        m_baseSellValue = *more.sellValue;
        m_eventBaseSellValue = more.eventSellValue.value_or(0);
        ConfirmSell = more.confirmSell;
        PreventSellIfLastInThisCategory = more.lastOfCategory;
    }
    if (more.bringHomeCost) {
        TakeHomeCost = *more.bringHomeCost;
        CanTakeHome = TakeHomeCost >= 0;
        ForceIntoTakeHomeList = more.forceHome;
    }

    // Where an empty cell or a certain word has a special meaning.
    EnglishName = LanguageManager::GetEnglish(m_locKey_Name);
    CanSpawnDirectly = more.canSpawn.value_or(CanSpawnDirectly);
    MaxConcurrentHarvesters = more.harvesters.value_or(MaxConcurrentHarvesters);
    if (more.isOffGrid) RequiresCellPlacement = !*more.isOffGrid;
    if (more.unlockHours) TimedUnlockSeconds = *more.unlockHours * 60 * 60;
    if (more.proxyPower)
        LEVEL_EGG_Proxy_MinDragonPower =
            RoundToInt(*more.proxyPower * FablecrestAppConfig::LOCKED_CHEST_APPEARANCE_MULTIPLIER());
    if (!more.hideInfo.empty())
        HideInfoAndHighlight = more.hideInfo == "X"
                                   ? HideInfoAndHighlightEnum::x
                                   : GlobalHelpers::GetEnumValue<HideInfoAndHighlightEnum>(more.hideInfo);
    int spawns =
        more.spawnAnywhere == "x" ? int(RandomSpawnEnum::SpawnNearby) : ExcelCell(more.spawnAnywhere).Int32();
    OnTapCreateRandomCell = spawns & int(RandomSpawnEnum::OnTap);
    SpawnDefinition =
        SpawnBehaviorDefinition::CreateIfSpawns(row, spawns & int(RandomSpawnEnum::SpawnNearby));
    DisableInactivation = !more.disableInactivation.empty();
    Rarity = Rarity::Of(m_rarityID);
    if (more.categories) ParseCategories(*more.categories);

    TapBehavior = OnTapBehaviorDefinition::CreateIfHasBehaviors(row);
    InfiniteTaps = NumTaps.Max < 1;

    if (more.type == "functionality") {
        Type = MatchObjectDefinitionTypeID::Trash;
        destructionTime = more.destructionTime.value_or(120);
        destructionAdsLoot = more.destructionLoot;
        if (!more.destructionTime) LogInfo(PrefabName + " 没有设置删除的时间");
        if (destructionAdsLoot.empty()) LogInfo(PrefabName + " 没有设置删除 每次看广告减少的时间的 掉落组");
    }

    if (Draggable && !Selectable) {
        ReportFault("Object " + PrefabName +
                    " is set to be draggable but not selectable. This makes no sense. "
                    "Temporarily letting it be selectable. Please fix the definition.");
        Selectable = true;
    }
    if (CanDropFarOutOfBounds && RequiresCellPlacement)
        ReportFault("Object " + PrefabName +
                    " has CanDropFarOutOfBounds set true, but it isn't an off-grid object.");
    if (!DieVFXPrefabName.empty() && StartingHP < 1)
        ReportFault("Object Definition for " + PrefabName +
                    " has value for Destroyed VFX, but has no HP defined.");
    S().s_maxStartingHPFound = std::max(S().s_maxStartingHPFound, StartingHP);

    HasChain = !m_locKey_Chain.empty();
    if (HasChain) {
        EnglishChainName = LanguageManager::GetEnglish(m_locKey_Chain);
        ChainPosition = more.chainOrder;
        ChainObj = DiscoveryChain::AddToChain(this);
        if (more.isKnown) m_discoveryState = DiscoveryItemStateID::Discovered;
    }
    m_discoveryStateInExcel = m_discoveryState;
    MatchRecipe = MatchRecipe::S().MatchRecipes[PrefabName];
    if (!MatchRecipe)
        DebugPrint(&DEBUG::PrintNoMatchRecipeWarning, "{0} merges into nothing", std::string(PrefabName));
}

void Definition::ParseCategories(const std::vector<CategoryName>& categories) {
    if (categories.empty())
        return ReportFault(
            "Expected a non-empty list of category strings if this method is called. Loading match object "
            "definition for: " +
            PrefabName);
    Categories.Clear();
    for (const CategoryName& category : categories) {
        Categories.Add(Globals::GetEnumValue<CategoryID>(category));
        S().CategoryObjects.GetOrAdd(category).Add(this);
    }
}

void Definition::AddDefinitionToDictionary(std::unique_ptr<Definition> definition) {
    if (S().Definitions.ContainsKey(definition->PrefabName))
        ReportFault("ERROR: 发现两个具有相同PrefabName的物体定义Match Object Definitions ! --> [" +
                    definition->PrefabName + "]");
    else
        S().Definitions.Add(definition->PrefabName, definition.get());
    S().owned.Items().push_back(std::move(definition));  // its chain may refer to it
}

Task<> Definition::LoadMatchObjectDefs(int rowsPerFrame) {
    if (S().isLoaded) co_return;
    S().isLoaded = true;
    int rows = 0;
    for (const ExcelRow& row : ExcelTextDatabaseLoader(ExcelTextDatabase::kObjectDefine)) {
        auto definition = std::make_unique<Definition>();
        definition->LoadRowBaseData(row);
        AddDefinitionToDictionary(std::move(definition));
        if (++rows % rowsPerFrame == 0) co_await NextFrame();
    }
    S().InactivationMatchObjectDefinition = Find(TableValues::Get().InactivationMatchObjectDefKey);
}

// ---- What the player knows ----

void Definition::SaveStates(SaveData_ObjectDefState& saved) {
    saved.m_discoveredItems.clear();
    saved.m_justDiscoveredItems.clear();
    for (const auto& [name, kind] : S().Definitions) {
        if (kind->m_discoveryState == DiscoveryItemStateID::Discovered)
            saved.m_discoveredItems.push_back(name);
        if (kind->m_discoveryState == DiscoveryItemStateID::JustDiscoveredAndUnlockable)
            saved.m_justDiscoveredItems.push_back(name);
    }
    saved.m_everTappedForTapArrows = S().TapArrow_EverTappedList.Items();
}

void Definition::LoadStates(const SaveData_ObjectDefState& saved) {
    for (const auto& [name, kind] : S().Definitions) {
        kind->ResetDefState();
        kind->EverTapped = false;
    }
    S().TapArrow_EverTappedList.Clear();
    // Names of things that no longer exist are ignored.
    auto each = [](const std::vector<std::string>& names, auto tell) {
        for (const std::string& name : names)
            if (auto* kind = S().Definitions.TryGetValue(name)) tell(**kind);
    };
    each(saved.m_discoveredItems,
         [](Definition& kind) { kind.m_discoveryState = DiscoveryItemStateID::Discovered; });
    each(saved.m_justDiscoveredItems,
         [](Definition& kind) { kind.m_discoveryState = DiscoveryItemStateID::JustDiscoveredAndUnlockable; });
    each(saved.m_everTappedForTapArrows, [](Definition& kind) {
        kind.EverTapped = true;
        S().TapArrow_EverTappedList.Add(kind.PrefabName);
    });
}

// ---- Texts ----

namespace {
std::string Translated(const std::string& key) {
    return key.empty() ? std::string() : Localization::Get(key);
}
}  // namespace

std::string Definition::Name() const {
    return Translated(m_locKey_Name);
}
std::string Definition::NamePlural() const {
    if (m_locKey_NamePlural.empty()) {
        ReportFault("尝试获取该物品的复数形式,但是没有在物品表中定义: " + Name());
        return Name();
    }
    std::string plural = Translated(m_locKey_NamePlural);
    if (plural.empty())
        ReportFault(fmt::format(
            "道具:[{0}]的复数名字[{1}]在翻译表中为空字符串,但是代码中尝试使用它.\n***请检查道具配置表的==="
            "[Key - Name - Plural]===字段的配置,或者本地化翻译表中====[{1}]===是否为空字符串!***",
            PrefabName, m_locKey_NamePlural));
    return plural;
}
std::string Definition::ChainName() const {
    return Translated(m_locKey_Chain);
}
std::string Definition::ActionText() const {
    return Translated(m_locKey_Action);
}
std::string Definition::Text2() const {
    return Translated(m_locKey_Text2);
}
std::string Definition::DescriptionShort_Base() const {
    return Translated(m_locKey_Description);
}
std::string Definition::InfoPanelHeadlineText() const {
    if (VisibleLevel < 1) return Name();
    return Name() + " - " + GetVisibleLevelText();
}
std::string Definition::GetVisibleLevelText() const {
    return VisibleLevel < 1 ? ""
                            : Replaced(Localization::Get("Script/ObjectLevelLabel_WithNumber"), "{0}",
                                       std::to_string(VisibleLevel));
}
std::string Definition::GetVisibleLevelTextShortParenthetical() const {
    return VisibleLevel < 1 ? ""
                            : Replaced(Localization::Get("Script/ObjectLevelLabel_WithNumber_Short"), "{0}",
                                       std::to_string(VisibleLevel));
}

// ---- Questions ----

List<std::string> Definition::GetMatchOutputList() const {
    if (MatchRecipe) return MatchRecipe->GetPrefabsOfOutputs();
    ReportFault("Trying to create a match output from an object that isn't matchable: " + PrefabName);
    return {};
}

Ptr<LootTable> Definition::HarvestLoot() const {
    return Globals::TryGetLoot(HarvestLootName);
}
Ptr<LootTable> Definition::DeathLootTable() const {
    return Globals::TryGetLoot(DeathLootName);
}
Ptr<LootTable> Definition::BreaksInto() const {
    return Globals::TryGetLoot(BreaksIntoName);
}
Ptr<LootTable> Definition::ChainBonusLootTable() const {
    return Globals::TryGetLoot(ChainBonusLootName);
}
Ptr<LootTable> Definition::TransformOnLevelWinLootTable() const {
    return Globals::TryGetLoot(TransformOnLevelWinLootName);
}

Ptr<Template> Definition::Prefab() const {
    Ptr<Template> prefab = FindTemplate(PrefabName);
    if (!prefab) ReportFault("Failed to load a prefab with name: " + PrefabName);
    return prefab;
}

List<Ptr<Definition>> Definition::GetDefinitionsForCategories(const std::vector<KindName>& names) {
    List<Ptr<Definition>> found;
    for (const std::string& name : names)
        if (const auto* definitions = S().CategoryObjects.Find(name)) found.AddRange(*definitions);
    return found;
}

bool Definition::GetIsSellable(bool inEvent) const {
    if (IsDeadThing && !Game::InAHomeArea()) return false;
    return (inEvent ? m_eventBaseSellValue : m_baseSellValue) >= 0;
}
int Definition::GetSellValue(bool inEvent) const {
    if (!GetIsSellable(inEvent)) return 0;
    return inEvent ? m_eventBaseSellValue : m_baseSellValue;
}
float Definition::GetDupeChance(bool inEvent) const {
    if (!HasDupeChance(inEvent)) return 0;
    float chance = inEvent ? m_eventDupeChance : m_dupeChance;
    bool isNew = m_discoveryState == DiscoveryItemStateID::Undiscovered;
    return isNew ? std::min(chance + k_firstTimeDupeChanceBonus, 1.f) : chance;
}

int Definition::Sort(const Definition& a, const Definition& b) {
    if (&a == &b) return 0;
    int categoriesA = a.Categories.Count(), categoriesB = b.Categories.Count();
    if (!categoriesA != !categoriesB) return categoriesB - categoriesA;
    if (categoriesA && a.Categories.First() != b.Categories.First())
        return a.Categories.First() < b.Categories.First() ? -1 : 1;
    if (a.HasChain != b.HasChain) return a.HasChain ? -1 : 1;
    if (a.HasChain) {
        if (int order = a.ChainName().compare(b.ChainName())) return order;
        if (a.ChainPosition != b.ChainPosition) return a.ChainPosition < b.ChainPosition ? -1 : 1;
    }
    if (!a.Rarity != !b.Rarity) return a.Rarity ? -1 : 1;
    if (a.Rarity && *a.Rarity != *b.Rarity) return *a.Rarity < *b.Rarity ? -1 : 1;
    if (a.ItemLevel != b.ItemLevel) return a.ItemLevel > b.ItemLevel ? -1 : 1;
    return a.PrefabName.compare(b.PrefabName);
}

// ---- Making one ----

Ref<DrawnObject> Definition::CreateInstance(CreateReason reason) const {
    if (Prefab()) return DrawnObject::Create(PrefabName, reason);
    ReportFault("Trying to instantiate an object definition [" + Name() + "] with a null prefab");
    return nullptr;
}

Ref<DrawnObject> Definition::CreateInMetaCell(const MetaCell& target, bool duringLevelLoad,
                                              bool duringFreshMapLoad) const {
    if (!target) return nullptr;  // already reported
    if (target.Occupied()) {
        Ref<DrawnObject> occupant = target.Anchor()->m_occupant;
        ReportFault(fmt::format(
            "Trying to create a prefab ({} ) in a cell at ({}, {}) that is occupied by {}!", Name(),
            target.X(), target.Y(), occupant ? occupant->GetNode()->Name() : "something"));
        return nullptr;
    }
    Ref<DrawnObject> object = CreateInstance(CreateReason::InMetaCell);
    if (!object) return nullptr;
    object->CreatedDuringFreshMapLoad = duringFreshMapLoad;
    object->SetRootPosition(target.Center);
    if (object->RequiresCellPlacement()) object->OccupyMetaCell(target);
    if (!duringLevelLoad || Board::Instance()->PlayObjectAppearAnimsOnLoad())
        ObjectAnim::PlayNewObjectAppear(object);
    return object;
}

Ref<DrawnObject> Definition::CreateInMetaCell_SwoopFrom(const MetaCell& target, bool duringLevelLoad,
                                                        Vector2 origin) const {
    Ref<DrawnObject> object = CreateInMetaCell(target, duringLevelLoad);
    if (object) Globals::SwoopDropToMetaCell(object, target, origin);
    return object;
}
