#pragma once
#include <memory>

#include "engine/core/Task.h"
#include "foundation/ChanceBag.h"
#include "foundation/Ranges.h"
#include "foundation/UberDictionary.h"
#include "objects/merge/CategoryID.h"

/// What a merge may give: an object, or whatever a loot table drops.
struct MatchOutput {
    std::string m_outputPrefabName;
    RangeI m_dropAmountRange{1, 1};

    /// The name of a template; empty (reported) if there is neither a template nor a loot table.
    std::string GetOutput() const;
};

/// What merging one kind of object gives, and what else may join in: a row of the table "DataCombos".
class MatchRecipe {
public:
    struct Statics {
        /// By the template of the input.
        UberDictionary<std::string, Ptr<MatchRecipe>> MatchRecipes{"MatchRecipes", "MatchRecipe.cs"};
        List<std::unique_ptr<MatchRecipe>> owned;
        bool isLoaded = false;
    };
    static Statics& S() { return Static<Statics>(); }

    /// Reads the whole table, `rowsPerFrame` rows per frame. Later calls do nothing.
    static Task<> LoadRecipes(int rowsPerFrame);
    static void CleanUp();
    static void Register();

    std::string m_inputPrefabName;
    MatchOutput m_defaultOutput;
    bool m_defaultDropsEvenIfChanceDrops = false;
    float m_chanceOfAChanceDrop = 0;
    WeightedList<MatchOutput> m_additionalChanceOutputs;
    CategoryID m_inputCategory = CategoryID::NONE;  // objects of this category may join in
    std::string m_second_input_ID;                  // and those of this template
    std::string lootDef;                            // a loot group to roll as well

    bool HasInputCategory() const { return m_inputCategory != CategoryID::NONE; }
    /// The templates that one merge makes, drawn afresh each time. The first is the main output.
    List<std::string> GetPrefabsOfOutputs() const;
};
