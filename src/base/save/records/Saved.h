#pragma once
#include <limits>

/// Where a field is saved.
struct Saved {
    static constexpr int k_notInTree = -1000;

    int key;                                                 // in the tree
    int since = 1, until = std::numeric_limits<int>::max();  // the formats whose binary form includes it
    bool inBinary = true;
    bool asText = false;         // the tree stores integers as text
    bool orZero = false;         // without a key it becomes zero, as always, and doesn't keep its default
    bool marked = false;         // in the binary form, the list is preceded by a marker byte
    bool byId = false;           // the tree stores the list's records under their own names, not by position
    bool always = false;         // the tree has the key even without a value: null, or an empty part
    bool unlessEmpty = false;    // the tree omits the key for an empty list or text
    int flag = k_notInTree;      // a key for whether the optional value exists
    const char* name = nullptr;  // used instead of the key
};
