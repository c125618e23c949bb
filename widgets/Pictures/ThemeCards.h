#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "Pictures/ThemePeople.h"

// Returns a name in a painter's handwriting, written downwards, with a seal in the colour of the quality.
std::shared_ptr<Texture> inscription(const std::string& name, int quality, float scale);

// Draws the frame and the background of a card in the colours of a quality. Afterwards the background is the canvas's
// current path, so the caller can clip to it.
void drawCardFrame(Canvas& canvas, float width, float height, const Theme::QualityColors& colors, float corner = 12,
                   float border = 4);

// Keeps the picture for an item cell inside the cell's frame, 87 x 87. The corners of the frame stay visible.
void clipToCell(Canvas& canvas, int quality);

const char* letterOf(Theme::Country country);  // the character on the country's seal; "" for Country::None
// Draws a strip of paper with a name, written downwards. Below the name is the seal of the country, unless `country` is
// empty. With the scale 1, the strip is 32 wide.
void drawNameSlip(Canvas& canvas, float x, float y, const std::vector<std::string_view>& letters, float scale,
                  std::string_view country = {});
