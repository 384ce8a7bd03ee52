#pragma once
#include <string>

namespace localserver {

/// Information for players, as HTML: "/yszc.html" is about their data, "/yhxy.html" has the rules,
/// "/slts.html" the ages that the game is made for, "/tips.html" advice for playing. Refuses any other page.
/// The texts are terms of the game's package.
std::string PageOf(const std::string& package, const std::string& path, const std::string& language);

}  // namespace localserver
