#pragma once
#include <string>

namespace localserver {

/// What players are to know before they play, as HTML: "/yszc.html" is what becomes of their data,
/// "/yhxy.html" the rules, "/slts.html" for which ages the game is made, "/tips.html" how to play well.
/// Refuses any other page. The words are terms of the game's package.
std::string PageOf(const std::string& package, const std::string& path, const std::string& language);

}  // namespace localserver
