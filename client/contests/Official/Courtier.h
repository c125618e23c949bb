#pragma once

#include <memory>
#include <string>
#include <string_view>

class Texture;

// Who is at court and has no picture of his own stands there in his robe, his surname on the tablet that he holds. All
// pictures but the emperor's have one shape, 88 x 160 for a height of 160, so that everybody stands on one line.

// As his office dresses him; the emperor on his throne, 174 x 178. Without a name: who is still to come.
std::shared_ptr<Texture> officialPicture(std::string_view name, int office, float height);
// `robe`: tones of data/art/tones.json; `art` has the hat.
std::shared_ptr<Texture> courtierPicture(std::string_view name, const std::string& robe, float height,
                                         const std::string& art = "courtier-plume");
std::shared_ptr<Texture> convictPicture(std::string_view name, float height);  // 110 x 177
