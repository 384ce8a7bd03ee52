#pragma once
#include <string_view>
#include <vector>

/// The texts of the younger features, which not every language has. In the developers' debug mode their
/// Chinese ones stand in for what is missing.
struct LaterTerms {
    static void Register();
    /// Looks all of them up, and names those without any text.
    static std::vector<std::string_view> CheckUnLocalizedKey();
};
