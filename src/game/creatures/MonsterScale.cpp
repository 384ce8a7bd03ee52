#include "creatures/MonsterScale.h"

#include <algorithm>

#include "creatures/Monster.h"
#include "engine/core/Log.h"
#include "engine/files/Resources.h"

namespace {
struct Chosen {
    MonsterScale::Settings definition = Resources::LoadSettings<MonsterScale::Settings>("MonsterScaleDefine")
                                            .value_or(MonsterScale::Settings());
    int MonsterIndex = 0;
};
}  // namespace

void MonsterScale::Settings::Level::Describe(Fields<Level>& fields) {
    fields.Add<&Level::Scales>();
}
void MonsterScale::Settings::Describe(Fields<Settings>& fields) {
    fields.Add<&Settings::Levels>();
}

void MonsterScale::SetMonster(Ref<Monster> dragon) {
    monster = dragon;
    level = dragon->OriginalDefinition->VisibleLevel % 6 - 1;
    if (level < 0 || level > 3) LogError("精灵的显示等级错误");
    UpdateScale();
}

void MonsterScale::UpdateScale() {
    const Chosen& chosen = Static<Chosen>();
    if (size_t(chosen.MonsterIndex) >= chosen.definition.Levels.size()) return;
    const std::vector<float>& scales = chosen.definition.Levels[size_t(chosen.MonsterIndex)].Scales;
    if (scales.empty()) return;
    float scale = scales[size_t(std::clamp(level, 0, int(scales.size()) - 1))];
    monster->m_root->SetLocalScale({scale, scale, scale});
    monster->UpdateOriginalHeightOffsetTopTop();
}

void MonsterScale::SetLevel(int index) {
    Chosen& chosen = Static<Chosen>();
    if (index < 0 || size_t(index) >= chosen.definition.Levels.size())
        return LogError("无效的索引" + std::to_string(index));
    chosen.MonsterIndex = index;
    for (const Ref<Monster>& dragon : List(Monster::S().Monsters))
        if (auto scale = dragon ? dragon->GetComponent<MonsterScale>() : nullptr) scale->UpdateScale();
}

int MonsterScale::ChosenLevel() {
    return Static<Chosen>().MonsterIndex;
}
