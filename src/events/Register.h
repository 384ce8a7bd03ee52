#pragma once

void RegisterEvents();
