#pragma once
#include <string>

/// Throws unless a picture that a script took looks like the expected one, and then leaves a picture of the
/// difference next to it. If nothing is expected yet, keeps a small copy as what is expected from now on.
void ComparePicture(const std::string& taken, const std::string& expected);
