#pragma once

#include <string>

#include "Player/PlayerAttr.h"
#include "platform/Node.h"

// A lord's looks, painted for as long as there are no pictures of them.

// In place of what the node holds: in a small square, and from near, as others will see it.
void showLookSmall(Node& place, PlayerEffectType kind, int id);
void showLook(Node& stage, PlayerEffectType kind, int id);

// For maps, too. `tones`: the colour of the lord whose town it is.
void addCitySkin(Node& place, Vec foot, int skinId, float width, const std::string& tones = "attackers");
void addMarchSkin(Node& place, Vec foot, int skinId, float scale);

// A lord as he stands; one that has a portrait of the computer's looks like another.
void addPlayerFigure(Node& place, Vec foot, int portraitId, float height);
