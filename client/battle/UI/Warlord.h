#pragma once

#include <string>

#include "platform/Node.h"

struct HeroConfig;

// The painting of a hero as a boss: each always carries the same weapon.
const char* warlordArtOf(int heroId);

// A boss in full armour, and his men in ranks behind him. His foot stands on the given place. In a layout:
// <Warlord name="boss" hero="夏侯渊" height="152" ranks="3" files="11"/>
class Warlord : public Node {
public:
    // `tones`: those of his country, if none are given.
    explicit Warlord(float height = 150, int ranks = 2, std::string tones = {})
        : m_height(height), m_ranks(ranks), m_tones(std::move(tones)) {}
    // `files`: how many men stand side by side. His picture, where there is one, takes his place.
    void show(const HeroConfig& hero, int files, const std::string& picture = {});
    void show(const std::string& heroName, int files, const std::string& picture = {});

private:
    const float m_height;
    const int m_ranks;
    const std::string m_tones;
};
