#pragma once
#include <string>

class LevelData;
struct GoalData;

// Rows of the designers' tables as developers read them: "{ Level ID:Level_1,Chain:A, ... ,}".
std::string RecordText(const GoalData& goal);
std::string RecordText(const LevelData& level);
