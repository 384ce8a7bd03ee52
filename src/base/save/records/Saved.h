#pragma once
#include <limits>

/// Where a field is saved.
struct Saved {
    static constexpr int k_notInTree = -1000;

    int key;                                                 // in the tree
    int since = 1, until = std::numeric_limits<int>::max();  // formats whose binary form has it
    bool inBinary = true;
    bool asText = false;       // the tree holds a whole number by its digits
    bool orZero = false;       // what has no key becomes zero, as it always did; else it keeps its default
    bool marked = false;       // a marker byte comes before the binary form's list
    bool byId = false;         // the tree files a list's records under names of their own, not by their place
    bool always = false;       // the tree has the key without a value too: null, or an empty part
    bool unlessEmpty = false;  // the tree has no key for an empty list or text
    int flag = k_notInTree;    // a key that says whether an optional value is there
    const char* name = nullptr;  // stands for the key
};
