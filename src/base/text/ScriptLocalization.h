#pragma once
#include <string>
#include <string_view>

/// The texts that players read, in their language, by term. Each term of the categories "Script" and
/// "Dialogs" has its own function, so that the compiler finds misspelled names:
/// `ScriptLocalization::Script::Time_Limit()` is "Script/Time Limit".
namespace ScriptLocalization {
std::string Get(std::string_view term);
/// For texts that may not be written yet: in the developers' debug mode a missing text shows its term and
/// what was registered for it, otherwise the default text. Players see what `Get` returns.
std::string GetAdv(std::string_view term, std::string_view defaultText = {});
}  // namespace ScriptLocalization

/// Temporary texts for developers, until there are proper ones.
struct ScriptLocalizationRegister {
    static void Register(std::string_view term, std::string_view text);
};

#include "text/Terms.h"  // generated from content/terms/
