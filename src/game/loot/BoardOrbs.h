#pragma once
#include <optional>
#include <string>

#include "engine/core/List.h"
#include "engine/core/MathTypes.h"
#include "engine/core/Ref.h"
#include "engine/core/Task.h"

class DrawnObject;

/// All loot bubbles of the board at once.
struct BoardOrbs {
    static constexpr int k_rowLength = 47;  // number of columns when they line up

    static bool IsOrb(Ref<DrawnObject> object);
    /// Those that can be opened. Excludes bubbles on dead land, and any that stay where they were made.
    static List<Ref<DrawnObject>> GetAllOrbs();
    /// The fullest first, then by contents; negative if a comes first.
    static int DrawnObjectLootSort(const DrawnObject& a, const DrawnObject& b);

    /// Lines them up in front of the board, where the player can see them.
    static void ListLootOrb();
    /// The same, if the player agrees.
    static void AskToListLootOrb();
    /// Starts at that cell, avoiding other bubbles, their names and boats. Returns the area covered, if any.
    static std::optional<Bounds> ListLootOrbPosition(int startX, int startY, int rowLength = k_rowLength);
    /// Opens them all, if the player agrees.
    static void DropAllOrbs(const std::string& body);
    /// Opens one per frame, until the level ends.
    static Task<> TapAllLootOrb();
    /// Combines bubbles that hold the same single thing.
    static void MergeAllOrb();
};
