#pragma once

#include <map>
#include <optional>
#include <vector>

#include "Fates/HeroFate.h"
#include "Hero/AttributeMap.h"

// The fates of all heroes. Each raises one attribute of its hero, from level 0 (not active) up.
class FateInfo {
public:
    FateInfo();

    // The heroes that have fates.
    std::vector<int> getAllHeroList() const;
    // Levels by fate id; empty for a hero without fates.
    const std::map<int, int>& getFates(int heroId) const;
    std::vector<HeroFate> getFateByHero(int heroId) const;
    std::optional<HeroFate> getFate(int heroId, int fateId) const;
    // All fates of a hero; those that the list lacks are not active.
    void setFates(int heroId, const std::map<int, int>& levels);
    // False when the hero has no such fate.
    bool updateFate(int heroId, int fateId, int level);
    AttributeMap getFateAttrAdditionList(int heroId) const;

private:
    std::map<int, std::map<int, int>> m_fates;  // by hero
};
