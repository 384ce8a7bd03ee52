#pragma once

/// Tests in the running game what saves depend on: JSON, the digest and the save tree. Logs a line per check.
/// Returns whether all passed.
bool RunSelfTests();

// Two more, unrelated to saves.

/// Whether JSON numbers can be keys.
bool RunIntKeysTest();
/// Puts the number 4 into one map in six forms, the last but one without a value on request, and returns what
/// is found for the last form.
int RunTest_Boxing(bool w);
