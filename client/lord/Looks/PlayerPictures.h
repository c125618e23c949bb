#pragma once

#include <memory>
#include <string>

#include "platform/Theme.h"

class Sprite;
class Node;
class Texture;

// How players look: portraits, what surrounds them, the large figure. Where the computer leads, the portrait is a
// hero's.
Theme::Person getPlayerPerson(int portraitId, const std::string& name, int quality = 5);
void setPlayerIconNodeImage(Sprite& image, int portraitId, const std::string& name, int quality = 5);
void setPlayerEffectNodeTo(Node& image, int effectId);  // 0 takes it away
// `missing` stands for a figure that has no picture.
void setPlayerFeltNodeResource(Sprite& image, int portraitId, std::shared_ptr<Texture> missing);
void setPlayerFeltNodeResource(Sprite& image, int portraitId, const std::string& name);  // a card with his name does
// The whole lord, as he stands at the foot of the image; what he wears may reach beyond it.
void setPlayerFigure(Sprite& image, int portraitId);
std::string getPlayerFigure(int portraitId);  // the same, painted: a file of data/art
