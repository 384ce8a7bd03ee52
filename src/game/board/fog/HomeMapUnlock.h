#pragma once
#include "engine/core/Ref.h"
#include "popups/ModalDialogDefinition.h"

class Component_FogArea;

/// Asks for the price of land that must be paid for although its goal is met.
class HomeMapUnlock : public ModalDialogDefinition {
public:
    static constexpr const char* k_prefabName = "ModalDialogHomeMap";
    explicit HomeMapUnlock(Ref<Component_FogArea> area)
        : ModalDialogDefinition(k_prefabName), FogArea(area) {}

    const Ref<Component_FogArea> FogArea;
};
