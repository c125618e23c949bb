#pragma once

#include <set>
#include <string>
#include <vector>

#include "Metadatas/TableRows.h"
#include "shared/heroes/AttributeMap.h"

struct FetterConfig;
struct RedFetterConfig;

// A bond (羁绊) of a hero with other heroes. It makes him stronger while they are in the same line-up. The bonus is
// calculated when the bond becomes active, and doesn't change while the bond is active.
class GameFetter {
public:
    GameFetter(int heroId, int id);
    virtual ~GameFetter() = default;

    int getId() const { return m_id; }
    virtual const std::string& getName() const;
    virtual bool isRed() const { return false; }
    bool isActive() const { return m_isActive; }
    virtual bool isContain(int heroId) const;
    virtual bool isCanActive() const;
    int getAttrId() const;
    double getAttrValue() const { return m_attrValue; }
    // The bonus for the hero who has the bond. Empty while the bond isn't active.
    virtual AttributeMap getFetterAttr() const;

    void addHero(int heroId) { addFetterWithHero({heroId}); }
    void removeHero(int heroId);
    // Adds the heroes of a line-up who belong to the bond. It doesn't remove any.
    void addFetterWithHero(const std::vector<int>& heroIds);
    void reset();

protected:
    const int m_heroId, m_id;
    std::set<int> m_heros;  // heroes of the bond that are in the line-up; contains the owner from the start

private:
    void active();
    void unActive();

    Found<FetterConfig> m_config;
    double m_attrValue = 0;
    bool m_isActive = false;
};

// A bond that needs a number of heroes of certain countries and qualities. The owner counts if he is one of them.
class GameRedFetter : public GameFetter {
public:
    GameRedFetter(int heroId, int id);
    const std::string& getName() const override;
    bool isRed() const override { return true; }
    bool isContain(int heroId) const override;
    bool isCanActive() const override;
    AttributeMap getFetterAttr() const override;

private:
    Found<RedFetterConfig> m_config;
};
