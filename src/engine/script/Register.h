#pragma once

/// Adds the values and commands that concern the engine: "scene", "overlay".
void RegisterScript();
