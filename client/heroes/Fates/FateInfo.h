#pragma once

#include <map>
#include <optional>
#include <vector>

#include "Fates/HeroFate.h"
#include "shared/heroes/AttributeMap.h"

// The fates (宿命) of all heroes. A fate raises one attribute of its hero. At level 0 it is not active.
class FateInfo {
public:
    FateInfo();

    // The heroes that have fates.
    std::vector<int> getAllHeroList() const;
    // Levels by fate id; empty for a hero without fates.
    const std::map<int, int>& getFates(int heroId) const;
    std::vector<HeroFate> getFateByHero(int heroId) const;
    std::optional<HeroFate> getFate(int heroId, int fateId) const;
    // Replaces the levels of all fates of a hero. Fates that are missing in `levels` are not active.
    void setFates(int heroId, const std::map<int, int>& levels);
    // Returns false if the hero has no such fate.
    bool updateFate(int heroId, int fateId, int level);
    AttributeMap getFateAttrAdditionList(int heroId) const;

private:
    std::map<int, std::map<int, int>> m_fates;  // levels by hero and fate
};
