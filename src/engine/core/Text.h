#pragma once
#include <string>
#include <string_view>
#include <vector>

// Small helpers for plain text.

/// The text without the blanks at both ends.
std::string_view Trimmed(std::string_view text, std::string_view blanks = " \t\r\n");
/// The parts between the separators: always one more than there are separators.
std::vector<std::string_view> Split(std::string_view text, char separator);
/// Replaces every occurrence of `what`, which must not be empty.
std::string Replaced(std::string text, std::string_view what, std::string_view with);
/// Latin letters only; everything else stays.
std::string LowerCase(std::string_view text);
