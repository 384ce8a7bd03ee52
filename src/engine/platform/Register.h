#pragma once

/// Registers the commands that every game has, such as "quit".
void RegisterPlatform();
