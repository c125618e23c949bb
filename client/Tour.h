#pragma once

#include <string>

// Saves what is on the screen and says where.
void savePicture(const std::string& file);

// Plays without a player: signs in, makes a lord where there is none, and goes as far as the territory, with a picture
// of each scene in the folder. False when it gets stuck or an error was reported.
bool takeTour(const std::string& folder);
