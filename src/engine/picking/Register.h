#pragma once

/// Registers the colliders for templates.
void RegisterPicking();
