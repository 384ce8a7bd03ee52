#include "text/ProfanityCheck.h"

#include <algorithm>

#include "popups/ModalGenericDefinition.h"
#include "popups/PopupManager.h"
#include "text/BlockedWords.h"
#include "text/ScriptLocalization.h"

namespace {
/// Harmless names that happen to contain a blocked word.
constexpr std::string_view k_allowed[] = {
    "ashita",   "ashkenazi", "bitchu",    "crotchet",   "ishita",     "kinoshita", "matsushita",
    "milfoil",  "milford",   "mishit",    "miyashita",  "morishita",  "penistone", "pissarro",
    "pussycat", "pussyfoot", "retardant", "scunthorpe", "shitake",    "shittim",   "snigger",
    "swank",    "swanky",    "takeshita", "therapist",  "trafficker", "wankel",    "yamashita"};

char Reduced(char c) {
    constexpr std::string_view k_from = "!@0123456789", k_to = "iaoizeasgtbg";
    if (size_t at = k_from.find(c); at != k_from.npos) return k_to[at];
    if (c >= 'A' && c <= 'Z') return char(c + 'a' - 'A');
    return (c >= 'a' && c <= 'z') || c == ' ' || c == '-' ? c : '\0';
}
}  // namespace

std::string ProfanityCheck::GetReducedInput(std::string_view input) {
    std::string reduced;
    for (char c : input)
        if (char letter = Reduced(c)) reduced += letter;
    return reduced;
}

bool ProfanityCheck::IsProfane(std::string_view input) {
    std::string reduced = GetReducedInput(input);
    if (reduced.size() < 3 || std::ranges::find(k_allowed, reduced) != std::end(k_allowed)) return false;
    std::u32string letters(reduced.begin(), reduced.end());
    for (size_t i = 0; i < letters.size(); ++i)
        if (BlockedWords::Get().LengthAt(letters, i) > 0) return true;
    return false;
}

void ProfanityCheck::ShowNameNotAllowedModal(std::string_view input, Callback<void()> onClosed) {
    auto dialog = ModalGeneric1ButtonDefinition::Create(
        ScriptLocalization::Script::Dialog_ProfaneName_Header(),
        std::string(input) + "\n\n" + ScriptLocalization::Script::Dialog_ProfaneName_Body());
    dialog->CloseCallback = std::move(onClosed);
    PopupManager::Show(dialog);
}
