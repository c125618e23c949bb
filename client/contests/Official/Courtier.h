#pragma once

#include <memory>
#include <string>
#include <string_view>

class Texture;

// Who stands at court and has no picture of his own: in a robe, his surname on the tablet that he holds. `robe` is one
// of data/art/tones.json, `art` his hat: "courtier" or "courtier-plume". His feet are 8 of 160 above the foot.
std::shared_ptr<Texture> courtierPicture(std::string_view name, const std::string& robe, float height,
                                         const std::string& art = "courtier-plume");
