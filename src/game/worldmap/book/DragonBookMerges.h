#pragma once

class MatchObjectDefinition;

/// Which dragons and eggs the player could merge from the dragon book.
struct DragonBookMerges {
    static bool IsTypeMergeableFromDragonBook(const MatchObjectDefinition& kind);
    /// The number of kinds with enough dragons to merge, for the book's button.
    static int CountMergesForDragonBookPIP();
};
