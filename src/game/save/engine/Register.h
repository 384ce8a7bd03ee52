#pragma once

/// In the developer's panel.
void AddSaveOptions();
void RegisterSaveEngine();
