#pragma once

#include <string>

class Node;

// What the player should know before he pays for an item, since he has it already: a hero or a beast would come in
// pieces, and so would every hero that a pack contains; a book would find no pupil. Empty for all else.
std::string getOwnedWarning(int itemId);
// That on the band across its picture, which is gone when there is nothing to say.
void showOwned(Node& band, const std::string& note);
