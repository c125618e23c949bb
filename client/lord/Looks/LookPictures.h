#pragma once

#include <string>

#include "Player/PlayerAttr.h"
#include "platform/Art.h"

// A lord's looks, painted for as long as there are no pictures of them.

// In place of what the node holds: in a small square, and from near, as others will see it.
void showLookSmall(Node& place, PlayerEffectType kind, int id);
void showLook(Node& stage, PlayerEffectType kind, int id);

// A town in this skin. `tones`: the colour of the lord whose it is; empty: nobody's.
Art::Picture getCityPicture(int skinId, int level, const std::string& tones);
// Who marches along in this skin, to the right or, mirrored, to the left.
void addMarchSkin(Node& place, Vec foot, int skinId, float scale, bool isMirrored = false);

// A lord as he stands; one that has a portrait of the computer's looks like another.
void addPlayerFigure(Node& place, Vec foot, int portraitId, float height);
