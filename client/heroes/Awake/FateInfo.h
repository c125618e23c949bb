#pragma once

#include <map>
#include <vector>

#include "Base/BaseModel.h"
#include "Hero/AttributeMap.h"

struct FateObserver {
    virtual void onRefreshHero(int /*heroId*/) {}

protected:
    ~FateObserver() = default;
};

// The fates of all heroes. Each raises one attribute of its hero, from level 0 (not active) up.
class FateInfo : public BaseModel<FateObserver> {
public:
    FateInfo();

    // The heroes that have fates.
    std::vector<int> getAllHeroList() const;
    // Levels by fate id; empty for a hero without fates.
    const std::map<int, int>& getFates(int heroId) const;
    // All fates of a hero; those that the list lacks are not active.
    void setFates(int heroId, const std::map<int, int>& levels);
    // False when the hero has no such fate.
    bool updateFate(int heroId, int fateId, int level);
    AttributeMap getFateAttrAdditionList(int heroId) const;
    // Tells the views of the hero's fates that he has changed.
    void calcFateFightPower(int heroId) const;

private:
    std::map<int, std::map<int, int>> m_fates;  // by hero
};
