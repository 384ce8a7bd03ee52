#pragma once
#include <string>

/// How much of a picture may differ if nothing in it moves by chance. Another seed changes less, a missing
/// button more.
constexpr double k_stillPercent = 0.4;

/// Throws unless a picture that a script took looks like the expected one, and then leaves a picture of the
/// difference next to it. If nothing is expected yet, keeps a small copy as what is expected from now on.
void ComparePicture(const std::string& taken, const std::string& expected, double allowedPercent);
