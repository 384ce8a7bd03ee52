#include "data/FogGroupID.h"

const EnumInfo& EnumInfoOf(FogGroupID) {
    // The values aren't stored, but their order separates older groups from newer ones.
    static const EnumInfo info = [] {
        std::string names = "NONE";
        auto addLetters = [&](const std::string& before, const std::string& after) {
            for (char letter = 'A'; letter <= 'Z'; ++letter) names += "," + before + letter + after;
        };
        auto addNumbers = [&](const std::string& before, int from, int to) {
            for (int number = from; number <= to; ++number) names += "," + before + std::to_string(number);
        };
        for (const char* after : {"", "2", "3"}) addLetters("", after);
        addNumbers("A", 100, 300);
        names += ",A999";
        addLetters("Key_", "");
        for (const char* after : {"4", "5", "6", "7"}) addLetters("", after);
        names += ",AA";
        addNumbers("AA", 1, 140);
        addNumbers("WorkFog_", 1, 200);
        return EnumInfo("FogGroupID", names);
    }();
    return info;
}
