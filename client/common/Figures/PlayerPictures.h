#pragma once

#include <memory>
#include <string>

class Sprite;
class Node;
class Texture;

// How players look: portraits, what surrounds them, the large figure.
// `name`: whose surname stands for a portrait that has no picture.
void setPlayerIconNodeImage(Sprite& image, int portraitId, const std::string& name, int quality = 5);
void setPlayerEffectNodeTo(Node& image, int effectId);  // 0 takes it away
// `missing` stands for a figure that has no picture.
void setPlayerFeltNodeResource(Sprite& image, int portraitId, std::shared_ptr<Texture> missing);
void setPlayerFeltNodeResource(Sprite& image, int portraitId, const std::string& name);  // a card with his name does
std::string getPlayerFigure(int portraitId);  // the same, painted: a file of data/art
