#pragma once
#include <string>
#include <string_view>
#include <vector>

// Small steps on plain text.

/// Without the blanks at both ends.
std::string_view Trimmed(std::string_view text, std::string_view blanks = " \t\r\n");
/// What stands between the separators: always one part more than there are of these.
std::vector<std::string_view> Split(std::string_view text, char separator);
/// Latin letters only; all else stays.
std::string LowerCase(std::string_view text);
