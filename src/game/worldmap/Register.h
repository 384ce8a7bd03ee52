#pragma once

void RegisterWorldMap();
