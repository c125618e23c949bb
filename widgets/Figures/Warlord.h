#pragma once

#include <string>

#include "platform/Node.h"

struct HeroConfig;

// A boss in full armour, with rows of soldiers behind him. The position of the node is the boss's foot. In a layout:
//   <Warlord name="boss" hero="夏侯渊" height="152" ranks="3" files="11"/>
// With standards="1" he stands between two flags with the first character of his name.
class Warlord : public Node {
public:
    // If `tones` is empty, the armour and the soldiers have the colours of the boss's country.
    explicit Warlord(float height = 150, int ranks = 2, std::string tones = {}, bool hasStandards = false)
        : m_height(height), m_ranks(ranks), m_tones(std::move(tones)), m_hasStandards(hasStandards) {}
    // `files` is the number of soldiers in each row. If the file `picture` exists, it replaces the drawing of the boss.
    void show(const HeroConfig& hero, int files, const std::string& picture = {});
    void show(const std::string& heroName, int files, const std::string& picture = {});

private:
    void addStandards(const HeroConfig& hero, const std::string& tones);

    const float m_height;
    const int m_ranks;
    const std::string m_tones;
    const bool m_hasStandards;
};
