#pragma once

#include <memory>
#include <string>

#include "Pictures/ThemePeople.h"
#include "platform/Art.h"

class Sprite;
class Node;
class Texture;

// Pictures of lords: portraits, frames and the large figure. A portrait id can also be the id of a hero: the portrait
// then shows this hero.
Theme::Person getPlayerPerson(int portraitId, const std::string& name, int quality = 5);
void setPlayerIconNodeImage(Sprite& image, int portraitId, const std::string& name, int quality = 5);
void setPlayerEffectNodeTo(Node& image, int effectId);  // the id 0 removes the frame
// `missing` is shown if there is no picture of the figure.
void setPlayerFeltNodeResource(Sprite& image, int portraitId, const std::shared_ptr<Texture>& missing);
// If there is no picture of the figure, shows a card with the portrait and a name.
void setPlayerFeltNodeResource(Sprite& image, int portraitId, const std::string& name);
// Shows the whole lord, standing at the bottom of the image. His headdress can be higher than the image.
void setPlayerFigure(Sprite& image, int portraitId);
Art::Picture getPlayerFigure(int portraitId, float scale = 1);
std::string getPlayerIcon(int portraitId);  // the file of the portrait
