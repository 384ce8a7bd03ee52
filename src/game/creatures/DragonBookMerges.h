#pragma once

class MatchObjectDefinition;

/// Which dragons and eggs the player could merge from his dragon book.
struct DragonBookMerges {
    static bool IsTypeMergeableFromDragonBook(const MatchObjectDefinition& kind);
    /// Kinds of which there are enough. The book's button shows the number.
    static int CountMergesForDragonBookPIP();
};
