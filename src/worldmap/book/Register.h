#pragma once

void RegisterDragonBook();
