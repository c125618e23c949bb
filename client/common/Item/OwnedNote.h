#pragma once

#include <string>

class Node;

// Returns a warning for an item that the player doesn't need any more, or "". There is a warning for heroes, beasts and
// lord equipment that he already has, for packs that contain only such heroes, and for skill books that no further hero
// can learn.
std::string getOwnedWarning(int itemId);
// Shows the text of getOwnedWarning() on a band across the item's picture. The band is hidden if the text is empty.
void showOwned(Node& band, const std::string& note);
