#pragma once

/// Names the objects' components, tables and scripts' commands.
void RegisterObjects();
