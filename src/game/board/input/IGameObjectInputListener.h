#pragma once

/// A component that is told what the finger does to its node, such as a place on the world map.
struct IGameObjectInputListener {
    virtual ~IGameObjectInputListener() = default;
    virtual void On_GameObject_Tapped() {}
    virtual void On_GameObject_DoubleTapped() {}
    virtual void On_GameObject_Held() {}
    virtual void On_GameObject_Released() {}
    virtual void On_GameObject_Hovered() {}
};
