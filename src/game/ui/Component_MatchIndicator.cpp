#include "ui/Component_MatchIndicator.h"

#include "engine/ui/Ui.h"
#include "engine/ui/UiLabel.h"
#include "engine/ui/UiSprite.h"

void Component_MatchIndicator::SetCount(int count) {
    SetText(MatchCount, std::to_string(count));
}
void Component_MatchIndicator::SetMatch5(bool isMatch5) {
    if (Sprite) Sprite->SetSprite(isMatch5 ? MergeSprite_5 : MergeSprite);
}
void Component_MatchIndicator::SetTopLevelMode(bool isTop) {
    if (Board) Board->SetLocalPosition({0, isTop ? TopY : CommonY, 0});
}

void Component_MatchIndicator::Describe(Fields<Component_MatchIndicator>& fields) {
    using M = Component_MatchIndicator;
    fields.Add<&M::MatchCount>().Add<&M::Board>().Add<&M::Sprite>();
    fields.Add<&M::CommonY>().Add<&M::TopY>();
    fields.Add<&M::MergeSprite>().Add<&M::MergeSprite_5>();
}
