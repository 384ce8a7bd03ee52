#include "worldmap/tips/ZoScreenTakeoverAnimation.h"

#include "engine/core/Scene.h"

void ZoScreenTakeoverAnimation::Describe(Fields<ZoScreenTakeoverAnimation>& fields) {
    fields.Handler<&ZoScreenTakeoverAnimation::OnTutorialConfirmClicked>();
}

void ZoScreenTakeoverAnimation::OnTutorialConfirmClicked() {
    if (_onTutorialConfirmed) _onTutorialConfirmed();
    Destroy(GetNode());
}
