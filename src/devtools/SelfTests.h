#pragma once

/// Tries in the running game what saves rest on: JSON, the digest and the save tree. Each check is a line in
/// the log. Answers whether all passed.
bool RunSelfTests();
