#pragma once
#include <string>

namespace localserver {

/// The texts that a build of the game is to show in place of its own: the folder "BUILD" holds tables as
/// those of content/terms/. "false" when there are none, or when the game has this version of them.
std::string NewerTexts(const std::string& folder, const std::string& build, const std::string& version);

}  // namespace localserver
