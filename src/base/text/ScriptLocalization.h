#pragma once
#include <string>
#include <string_view>

/// The texts that players read, in their language, by term. Each term of the categories "Script" and
/// "Dialogs" has a function of its own, so that the compiler finds a wrong name:
/// `ScriptLocalization::Script::Time_Limit()` is "Script/Time Limit".
namespace ScriptLocalization {
std::string Get(std::string_view term);
/// For texts that may not be written yet: in the developers' debug mode a missing one shows its term and what
/// was registered for it, else the default text. Players see what `Get` answers.
std::string GetAdv(std::string_view term, std::string_view defaultText = {});
}  // namespace ScriptLocalization

/// Texts for developers, until there are proper ones.
struct ScriptLocalizationRegister {
    static void Register(std::string_view term, std::string_view text);
};

#include "text/Terms.h"  // made from content/terms/
