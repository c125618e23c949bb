#pragma once

#include <string>

#include "platform/Node.h"

struct HeroConfig;

// A boss in full armour, and his men in ranks behind him. His foot stands on the given place. In a layout:
// <Warlord name="boss" hero="夏侯渊" height="152" ranks="3" files="11"/>
// With standards="1" he stands between two with his surname.
class Warlord : public Node {
public:
    // `tones`: those of his country, if none are given.
    explicit Warlord(float height = 150, int ranks = 2, std::string tones = {}, bool hasStandards = false)
        : m_height(height), m_ranks(ranks), m_tones(std::move(tones)), m_hasStandards(hasStandards) {}
    // `files`: how many men stand side by side. His picture, where there is one, takes his place, as high as he is.
    void show(const HeroConfig& hero, int files, const std::string& picture = {});
    void show(const std::string& heroName, int files, const std::string& picture = {});

private:
    void addStandards(const HeroConfig& hero, const std::string& tones);

    const float m_height;
    const int m_ranks;
    const std::string m_tones;
    const bool m_hasStandards;
};
