#pragma once
#include "engine/core/Component.h"
#include "engine/core/Fields.h"
#include "engine/core/Node.h"

/// Holds three nodes that a scene names.
class GameObjectContainer : public Component {
public:
    Ref<Node> GameObject1, GameObject2, GameObject3;

    static void Describe(Fields<GameObjectContainer>& fields) {
        using T = GameObjectContainer;
        fields.Add<&T::GameObject1>().Add<&T::GameObject2>().Add<&T::GameObject3>();
    }
};
