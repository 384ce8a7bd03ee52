#pragma once

/// Adds the commands that every game has, such as "quit".
void RegisterPlatform();
