#pragma once
#include <string>
#include <string_view>

#include "engine/core/Json.h"

// The text format in which the save store keeps its trees. It is JSON in one exact form: compact, members in
// order, only the characters 32 to 126 unescaped, floats as `ToText` writes them ("1E-05").

/// Appends a text in quotes, with escapes.
void AppendSaveText(std::string& to, std::string_view text);

/// Numbers with a point or an exponent become floats, all others integers. Throws `FormatError`.
Json ParseSaveText(std::string_view text);
