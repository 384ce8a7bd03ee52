#pragma once
#include <string>

namespace localserver {

/// Texts that replace those of a build of the game: the folder "BUILD" has tables like those of
/// content/terms/. "false" if there are none, or if the game already has this version.
std::string NewerTexts(const std::string& folder, const std::string& build, const std::string& version);

}  // namespace localserver
