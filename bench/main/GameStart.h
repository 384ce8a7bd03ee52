#pragma once
#include <string_view>

/// An empty data folder, and the login scene, whose Play begins the game.
void OpenLogin(std::string_view benchmark);
/// Presses Play and runs frames until the new player sees the world map.
void PlayToTheMap();
/// From the world map into a level or the camp.
void PlayLevel(const char* id);
