#pragma once

/// Names the screens on which saves are fetched from the server.
void RegisterSaveSlots();
/// In the developer's panel.
void AddSlotOptions();
