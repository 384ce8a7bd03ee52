#pragma once
#include <string>

/// Texts in tables that name something: the packer checks that it exists.
enum class Names { Template, Term, LootTable, Object, Call };
template <Names>
struct NameIn : std::string {
    using std::string::string;
};
using TemplateName = NameIn<Names::Template>;
using TermName = NameIn<Names::Term>;
using LootTableName = NameIn<Names::LootTable>;
using ObjectName = NameIn<Names::Object>;
using CallName = NameIn<Names::Call>;  // of `CustomCalls`
