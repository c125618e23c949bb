#pragma once

#include <string>

class Node;

// Returns a warning for an offered item, such as "已拥有,转为碎片", or "". There is a warning for heroes, beasts and
// lord equipment that the player already has, for packs that contain only such heroes, and for skill books that no
// further hero can learn.
std::string getOwnedWarning(int itemId);
// Like getOwnedWarning(), but never longer than "转为碎片", for the small cards of shops.
std::string getOwnedMark(int itemId);
// Shows the text of getOwnedWarning() on a band across the item's picture. The band is hidden if the text is empty.
void showOwned(Node& band, const std::string& note);
