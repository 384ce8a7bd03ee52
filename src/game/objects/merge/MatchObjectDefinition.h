#pragma once
#include <memory>
#include <optional>

#include "data/TableNames.h"
#include "engine/core/Task.h"
#include "foundation/Ranges.h"
#include "foundation/UberDictionary.h"
#include "objects/merge/CategoryID.h"
#include "objects/merge/ObjectEnums.h"

class DiscoveryChain;
class DrawnObject;
class ExcelRow;
class LootTable;
class MatchRecipe;
class MetaCell;
class MonsterDefinition;
class Rarity;
class Template;
enum class CurrencyID : int;
enum class RarityID : int;
struct OnTapBehaviorDefinition;
struct SpawnBehaviorDefinition;
struct SaveData_ObjectDefState;

ENUM(MatchObjectDefinitionTypeID, Base, Monster, Enemy, Trash)
ENUM(HideInfoAndHighlightEnum, None, Info, Highlight, x)
/// Whether a tap asks first: never, if the player wants it, always, or if it would waste the thing: life in a
/// camp without dead land, a gardener with no dead land next to it, or a chalice while all are full.
ENUM(ConfirmOnTapStrength, None, x, xx, Needless)
ENUM(DiscoveryItemStateID, NONE, Undiscovered, JustDiscoveredAndUnlockable, Discovered)
ENUM(RandomSpawnEnum, None = 0, SpawnNearby = 1, OnTap = 2)

/// A kind of object for the board: a row of the table "Data_ObjectDef". `Describe` follows the table's order.
class MatchObjectDefinition {
public:
    static constexpr float k_firstTimeDupeChanceBonus = 0.1f;

    struct Statics {
        /// By the name of their templates.
        UberDictionary<std::string, Ptr<MatchObjectDefinition>> Definitions{"Definitions",
                                                                            "MatchObjectDefinition.cs"};
        /// By category as spelled in the table, in loading order.
        Map<std::string, List<Ptr<MatchObjectDefinition>>> CategoryObjects;
        List<std::unique_ptr<MatchObjectDefinition>> owned;
        List<std::string> TapArrow_EverTappedList;  // templates
        int s_maxStartingHPFound = 1;
        Ptr<MatchObjectDefinition> InactivationMatchObjectDefinition;  // gives inactive objects their text
        bool isLoaded = false;
    };
    static Statics& S();
    static Ptr<MatchObjectDefinition> Find(const std::string& prefabName) {
        return S().Definitions[prefabName];
    }

    /// Reads the whole table, `rowsPerFrame` rows per frame. The recipes must be read first.
    static Task<> LoadMatchObjectDefs(int rowsPerFrame);
    /// What the rows of dragons and zomblins have in common with all others.
    void LoadRowBaseData(const ExcelRow& row);
    /// The first definition of a template wins; others are reported and dropped.
    static void AddDefinitionToDictionary(std::unique_ptr<MatchObjectDefinition> definition);
    void ParseCategories(const std::vector<CategoryName>& categories);
    static void Describe(Fields<MatchObjectDefinition>& fields);
    /// All columns that the tables of dragons and zomblins share with this one.
    static void RegisterColumns(std::string_view table);
    /// The columns that its kind's table has.
    virtual const FieldList& Columns() const;

    MatchObjectDefinition();
    virtual ~MatchObjectDefinition();

    // ---- Identity and texts ----
    TemplateName PrefabName;
    MatchObjectDefinitionTypeID Type = MatchObjectDefinitionTypeID::Base;
    TermName m_locKey_Name, m_locKey_NamePlural, m_locKey_Description, m_locKey_Chain, m_locKey_Action,
        m_locKey_Text2;
    std::string EnglishName, EnglishChainName;
    int ItemLevel = 1;      // for effects
    int VisibleLevel = -1;  // shown to the player
    float Strength = 0;     // strength of life, or a currency's amount
    bool UsesDynamicStrength = false;
    int DragonPower = 0;
    int CreationScore = 0;
    int CollectionBookSortOrder = 0;
    int version = 0;  // saved objects of an older version start over
    bool Saves = false;
    GiftName GiftId;
    std::vector<std::string> RegisterStrings;  // for behaviours, like the next two
    float FloatRegister2 = 0, FloatRegister3 = 0;

    // ---- Place ----
    int WidthInTiles = 1, HeightInTiles = 1;
    bool RequiresCellPlacement = true;
    bool CanDropFarOutOfBounds = false, KeepAtBirthPoint = false, SpawnAtSpawnersRoot = false;
    float ZPush = 0;  // added to its depth
    bool Draggable = false, Selectable = false;
    HideInfoAndHighlightEnum HideInfoAndHighlight = HideInfoAndHighlightEnum::None;
    TipName Selected_GameTip;
    ConfirmOnTapStrength ConfirmOnTap = ConfirmOnTapStrength::None;
    bool DontNeedConfirm = false;
    bool IsEgg = false, IsDeadThing = false, IsUIKindOfObject = false, ImmuneToDeathComponent = false;
    bool IsFog = false;  // set by the fog map
    TipName OnCreatedDialogID;

    // ---- Discovery ----
    bool HasChain = false;
    int ChainPosition = -1;  // from 1
    Ptr<DiscoveryChain> ChainObj;
    DiscoveryItemStateID m_discoveryState = DiscoveryItemStateID::Undiscovered;
    DiscoveryItemStateID m_discoveryStateInExcel = DiscoveryItemStateID::Undiscovered;
    bool ShowTapArrowBeforeFirstTap = false, EverTapped = false;

    // ---- Taps ----
    std::unique_ptr<OnTapBehaviorDefinition> TapBehavior;
    RangeI NumTaps;
    bool InfiniteTaps = false;
    int TapRechargeMax = 0;
    bool TapUseJackpot = false, OnTapCreateRandomCell = false;
    int OnTapGemCost = 0;
    CallName InterceptTapFunc;
    std::string InterceptTapFuncParams;
    std::unique_ptr<SpawnBehaviorDefinition> SpawnDefinition;  // none for most
    int AdsCount = 0;                                          // videos per day
    bool AdsCountBornEmpty = false, AdsAutoDie = false;
    LootGroupName AdsLootID;

    // ---- Harvest and work ----
    LootTableName HarvestLootName;
    float HarvestSeconds = 0, HarvestTimeoutSeconds = 0;
    int HarvestCharges = 0;
    bool HarvestRequiresDeadLand = false, PreventHomeAutonomyHarvest = false, ShrinkWithHarvest = false;
    int MaxConcurrentHarvesters = 1;
    WorkName WorkID;
    CallName Event_WorkCompleteFunction;

    // ---- Selling and taking home ----
    int m_baseSellValue = -1, m_eventBaseSellValue = -1;  // -1: can't be sold
    bool ConfirmSell = false, m_preventTrashInEvent = false;
    CategoryID PreventSellIfLastInThisCategory = CategoryID::NONE;
    bool CanTakeHome = false, ForceIntoTakeHomeList = false, TrackCreationInHomeLevels = false;
    int TakeHomeCost = 0;
    int bringHomeMagic = 0, bringHomeGold = 0, bringHomeStone = 0, bringHomeAds = 0;
    int destructionTime = 0;  // seconds that a trash can takes
    LootGroupName destructionAdsLoot;
    bool CanNotDestruction = false;  // trash cans don't accept it

    // ---- Life, death and combat ----
    std::optional<RangeF> LifetimeRange, ExtraTime;
    LootGroupName ExtraLootID;
    bool InstaDeathOnDie = false;
    LootTableName DeathLootName, TransformOnLevelWinLootName;
    int StartingHP = -1;
    TemplateName DieVFXPrefabName;
    SoundName DestroyedSound;  // a clip or a bundle
    LootTableName BreaksIntoName;
    RangeI BreakIntoCountRange{2, 2};
    bool EnemyBreakable = false, DragonBreakable = false, Stealable = false;
    LootTableName OnDefeated_Loot1Name, OnDefeated_Loot2Name;
    RangeI OnDefeated_Loot2CountRange;
    ProjectileName ProjectileDef_BasicAttack;
    float AttackInitiationRange = 0;
    std::optional<RangeF> AttackDistanceRange;

    // ---- The rest ----
    List<CategoryID> Categories;
    Ptr<const ::Rarity> Rarity;  // none without one
    Ptr<::MatchRecipe> MatchRecipe;
    LootTableName ChainBonusLootName;
    SoundName UniqueAppearSound;
    TemplateName WinProxyName;  // what replaces it on a map that was won before
    std::vector<CallName> Event_CreatedFunction;
    std::string Event_CreatedParams;
    CallName Event_DestroyedFunction, Event_AdjacentTileRestored;
    CurrencyID CurrencyTypeStored{};
    TemplateName LEVEL_EGG_HomeProxy, LEVEL_EGG_HomeProxy_Tier2;
    int LEVEL_EGG_Proxy_MinDragonPower = 0;
    float TimedUnlockSeconds = -1;
    bool DisallowAsPrefabLoot = false, CanSpawnDirectly = true, DisableInactivation = false;
    float m_dupeChance = 0, m_eventDupeChance = 0;
    int m_dupeCostGems = 0, m_eventDupeCostGems = 0;

    // ---- Texts for the player ----
    std::string Name() const;
    std::string NamePlural() const;  // the singular (reported) if it has none
    std::string ChainName() const;
    std::string ActionText() const;
    std::string Text2() const;
    std::string DescriptionShort_Base() const;
    virtual std::string InfoPanelHeadlineText() const;  // "Fern - Level 3"
    std::string GetVisibleLevelText() const;
    std::string GetVisibleLevelTextShortParenthetical() const;

    // ---- Questions ----
    bool HasVisibleLevel() const { return VisibleLevel > 0; }
    bool IsWonder() const { return VisibleLevel < 1 && ChainPosition > 4; }
    bool HasDragonPower() const { return DragonPower > 0; }
    int AreaInTiles() const { return WidthInTiles * HeightInTiles; }
    bool IsSameSize(const MatchObjectDefinition& other) const {
        return WidthInTiles == other.WidthInTiles && HeightInTiles == other.HeightInTiles;
    }
    bool IsAMonsterDef() const { return Type == MatchObjectDefinitionTypeID::Monster; }
    bool IsABeing() const { return IsAMonsterDef() || Type == MatchObjectDefinitionTypeID::Enemy; }
    bool Matchable() const { return bool(MatchRecipe); }
    /// What a merge of it gives, drawn afresh each time.
    List<std::string> GetMatchOutputList() const;
    bool HarvestIsExhaustible() const { return HarvestCharges > 0; }
    bool SpawnsObjects() const { return bool(SpawnDefinition); }
    bool DiesAfterTimeout() const { return LifetimeRange.has_value(); }
    bool Shoots() const { return !ProjectileDef_BasicAttack.empty(); }
    Ptr<LootTable> HarvestLoot() const;
    Ptr<LootTable> DeathLootTable() const;
    Ptr<LootTable> BreaksInto() const;
    Ptr<LootTable> ChainBonusLootTable() const;
    Ptr<LootTable> TransformOnLevelWinLootTable() const;
    bool IsDecayObject() const { return bool(TransformOnLevelWinLootTable()); }
    /// Its template; none (reported) if that is missing.
    Ptr<Template> Prefab() const;
    bool HasCategory(CategoryID category) const { return Categories.Contains(category); }
    static List<Ptr<MatchObjectDefinition>> GetDefinitionsForCategories(const std::vector<KindName>& names);
    bool GetIsSellable(bool inEvent) const;
    int GetSellValue(bool inEvent) const;
    float GetDupeChance(bool inEvent) const;
    bool HasDupeChance(bool inEvent) const { return (inEvent ? m_eventDupeChance : m_dupeChance) > 0; }
    int GetDupeCostGems(bool inEvent) const { return inEvent ? m_eventDupeCostGems : m_dupeCostGems; }
    bool CanDisplayMagNet() const { return Draggable && RequiresCellPlacement && !IsAMonsterDef(); }
    bool CanDisplayInactivation() const { return CanDisplayMagNet() && !DisableInactivation; }
    bool CanDisplayAutoHarvest() const { return !HarvestLootName.empty(); }
    bool CanDisplayBatchHarvest() const { return CanDisplayAutoHarvest() && HarvestIsExhaustible(); }
    void ResetDefState() { m_discoveryState = m_discoveryStateInExcel; }
    /// Which kinds the player has found and tapped.
    static void SaveStates(SaveData_ObjectDefState& saved);
    static void LoadStates(const SaveData_ObjectDefState& saved);
    /// The order of loot lists: negative if the first comes first.
    static int Sort(const MatchObjectDefinition& a, const MatchObjectDefinition& b);

    // ---- Making one ----
    Ref<DrawnObject> CreateInstance(CreateReason reason) const;
    /// None (reported) if something stands there.
    Ref<DrawnObject> CreateInMetaCell(const MetaCell& target, bool duringLevelLoad = false,
                                      bool duringFreshMapLoad = false) const;
    Ref<DrawnObject> CreateInMetaCell_SwoopFrom(const MetaCell& target, bool duringLevelLoad,
                                                Vector2 origin) const;

private:
    RarityID m_rarityID{};
};
