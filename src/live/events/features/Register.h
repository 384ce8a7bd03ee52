#pragma once

/// What an event can switch on in its level.
void RegisterLevelFeatures();
