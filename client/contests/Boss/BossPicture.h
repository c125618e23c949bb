#pragma once

#include <string>

class Sprite;

// A boss in his picture or, where that is missing, painted: a general before his soldiers, between standards with his
// surname, all in the colours of his country. The sprite has a size, 340 x 215 or of that shape.
void showBoss(Sprite& image, const std::string& file, int heroId);
