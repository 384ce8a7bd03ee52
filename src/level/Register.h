#pragma once

/// Names the files in which levels are saved.
void RegisterLevels();
