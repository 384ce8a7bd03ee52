#pragma once

/// Names the screens on which saves are fetched from the server.
void RegisterSaveSlots();
