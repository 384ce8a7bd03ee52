#pragma once
#include <string>
#include <string_view>

#include "engine/core/Json.h"

// The text in which the save store keeps its trees. It is JSON in one exact form: compact, members in their
// order, only the characters 32 to 126 as they are, floats as `ToText` writes them ("1E-05").

/// A text in quotes, with its escapes.
void AppendSaveText(std::string& to, std::string_view text);

/// Numbers with a point or an exponent become floats, all others whole. Throws `FormatError`.
Json ParseSaveText(std::string_view text);
