#pragma once
#include <string>
#include <string_view>
#include <vector>

// Small steps on plain text.

/// Without the blanks at both ends.
std::string_view Trimmed(std::string_view text, std::string_view blanks = " \t\r\n");
/// What stands between the separators: always one part more than there are of these.
std::vector<std::string_view> Split(std::string_view text, char separator);
/// With another text in every place of this one, which is not empty.
std::string Replaced(std::string text, std::string_view what, std::string_view with);
/// Latin letters only; all else stays.
std::string LowerCase(std::string_view text);
