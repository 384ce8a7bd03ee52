#pragma once

/// Names the colliders for templates.
void RegisterPicking();
