#pragma once
#include <vector>

#include "engine/core/Component.h"

class Monster;

/// How large dragons are drawn, by their visible level. Players can make them larger.
class MonsterScale : public Component {
public:
    struct Settings {
        struct Level {
            std::vector<float> Scales;
            static void Describe(Fields<Level>& fields);
        };
        std::vector<Level> Levels;
        static void Describe(Fields<Settings>& fields);
    };

    void SetMonster(Ref<Monster> dragon);
    static void SetLevel(int index);
    static int ChosenLevel();

private:
    void UpdateScale();

    Ref<Monster> monster;
    int level = 0;
};
