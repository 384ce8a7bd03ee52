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
    static constexpr int k_rowLength = 47;  // when they line up

    static bool IsOrb(Ref<DrawnObject> object);
    /// Those that can be opened. One on dead land, or kept where it was born, is left alone.
    static List<Ref<DrawnObject>> GetAllOrbs();
    /// The fullest first, then by what they hold; negative when a comes first.
    static int DrawnObjectLootSort(const DrawnObject& a, const DrawnObject& b);

    /// Before the board, where the player sees them.
    static void ListLootOrb();
    /// Once the player agrees.
    static void AskToListLootOrb();
    /// From that cell on, and none over another, its name or a boat. Answers where they will be, if anywhere.
    static std::optional<Bounds> ListLootOrbPosition(int startX, int startY, int rowLength = k_rowLength);
    /// Once the player agrees.
    static void DropAllOrbs(const std::string& body);
    /// One a frame. The level's end stops it.
    static Task<> TapAllLootOrb();
    /// Bubbles of the same single thing become one.
    static void MergeAllOrb();
};
