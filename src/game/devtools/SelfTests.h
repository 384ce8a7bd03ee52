#pragma once

/// Tries in the running game what saves rest on: JSON, the digest and the save tree. Each check is a line in
/// the log. Answers whether all passed.
bool RunSelfTests();

// Two more that say nothing of saves.

/// Whether JSON's numbers may be keys.
bool RunIntKeysTest();
/// Puts the number 4 into one map in six forms, the last but one without a value on request, and answers what
/// the last form is found as.
int RunTest_Boxing(bool w);
