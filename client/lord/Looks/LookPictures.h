#pragma once

#include <string>

#include "platform/Art.h"
#include "shared/lord/PlayerAttr.h"

// Functions that draw the looks of a lord.

// Both functions replace the children of the node: showLookSmall() with a small square picture, showLook() with a large
// preview.
void showLookSmall(Node& place, PlayerEffectType kind, int id);
void showLook(Node& stage, PlayerEffectType kind, int id);

// Returns the picture of a town with this skin. `tones` is the colour of its owner; empty for a town without an owner.
Art::Picture getCityPicture(int skinId, int level, const std::string& tones);
inline constexpr int kEmperorMarch = 3;  // the march with the emperor's carriage (御驾亲征)
struct MarchLook {
    std::string tones = "attackers";  // the colours of the lord's soldiers
    bool isMirrored = false;          // the figures face to the left
    bool isMoving = false;            // the soldiers walk
};
// Adds the figures of a march.
void addMarchSkin(Node& place, Vec foot, int skinId, float scale, const MarchLook& look = {});

// Adds the whole figure of a lord.
void addPlayerFigure(Node& place, Vec foot, int portraitId, float height);
