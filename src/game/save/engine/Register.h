#pragma once

/// For the developer panel.
void AddSaveOptions();
void RegisterSaveEngine();
