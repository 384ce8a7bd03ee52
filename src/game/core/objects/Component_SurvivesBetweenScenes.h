#pragma once
#include "engine/core/Component.h"
#include "engine/core/Node.h"

/// Its node stays when the scene changes.
class Component_SurvivesBetweenScenes : public Component {
public:
    void Start() override { GetNode()->KeepAcrossScenes(); }
};
