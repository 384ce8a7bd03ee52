#pragma once
#include <string>

/// What the texts of tables and settings can refer to. The packer checks that it exists.
enum class Names {
    Call,  // a name in `CustomCalls`
    Category,
    Cinematic,
    EventFeature,
    Gift,
    Kind,  // an object or a category
    Level,
    LootGroup,
    LootItem,  // what a loot group draws: usually an object, but also an order, a level or a number
    LootList,
    LootTable,  // a loot table, a group or an object
    Object,
    Option,  // a player's option
    Order,
    Product,
    Projectile,
    Reward,  // a live event's reward: an object or one of its currencies
    Scenario,
    Sound,
    Sprite,
    Template,
    Term,
    Tip,
    Work
};
template <Names>
struct NameIn : std::string {
    using std::string::string;
    NameIn() = default;
    NameIn(std::string name) : std::string(std::move(name)) {}
};
using CallName = NameIn<Names::Call>;
using CategoryName = NameIn<Names::Category>;
using CinematicName = NameIn<Names::Cinematic>;
using EventFeatureName = NameIn<Names::EventFeature>;
using GiftName = NameIn<Names::Gift>;
using KindName = NameIn<Names::Kind>;
using LevelName = NameIn<Names::Level>;
using LootGroupName = NameIn<Names::LootGroup>;
using LootItemName = NameIn<Names::LootItem>;
using LootListName = NameIn<Names::LootList>;
using LootTableName = NameIn<Names::LootTable>;
using ObjectName = NameIn<Names::Object>;
using OptionName = NameIn<Names::Option>;
using OrderName = NameIn<Names::Order>;
using ProductName = NameIn<Names::Product>;
using ProjectileName = NameIn<Names::Projectile>;
using RewardName = NameIn<Names::Reward>;
using ScenarioName = NameIn<Names::Scenario>;
using SoundName = NameIn<Names::Sound>;
using SpriteName = NameIn<Names::Sprite>;
using TemplateName = NameIn<Names::Template>;
using TermName = NameIn<Names::Term>;
using TipName = NameIn<Names::Tip>;
using WorkName = NameIn<Names::Work>;
