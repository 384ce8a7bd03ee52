#pragma once

/// Registers the screens that fetch saves from the server.
void RegisterSaveSlots();
/// For the developer panel.
void AddSlotOptions();
