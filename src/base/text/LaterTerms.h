#pragma once
#include <string_view>
#include <vector>

/// The texts of newer features, which some languages lack. In the developers' debug mode, the Chinese
/// texts replace missing ones.
struct LaterTerms {
    static void Register();
    /// Looks all of them up, and returns those without any text.
    static std::vector<std::string_view> CheckUnLocalizedKey();
};
