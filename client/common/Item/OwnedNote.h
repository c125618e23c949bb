#pragma once

#include <string>

class Node;

// What the player should know before he pays for an item, since he has it already: a hero or a beast would come in
// pieces, and so would every hero that a pack contains; a book would find no pupil. Empty for all else.
std::string getOwnedWarning(int itemId);
// Shows the warning on a band across the item's picture. The band is hidden if the text is empty.
void showOwned(Node& band, const std::string& note);
