#pragma once

#include <set>
#include <string>
#include <vector>

#include "Hero/AttributeMap.h"

struct FetterConfig;
struct RedFetterConfig;

// A bond between the hero who holds it and others: while all of them stand in one line-up, it makes him stronger. The
// bonus is fixed when the last one comes.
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
    // What the holder has from it; nothing while it isn't active.
    virtual AttributeMap getFetterAttr() const;

    void addHero(int heroId) { addFetterWithHero({heroId}); }
    void removeHero(int heroId);
    // A whole line-up. Nobody leaves by it.
    void addFetterWithHero(const std::vector<int>& heroIds);
    void reset();

protected:
    const int m_heroId, m_id;
    std::set<int> m_heros;  // who is there, of those who count; the holder from the start

private:
    void active();
    void unActive();

    const FetterConfig* m_config;
    double m_attrValue = 0;
    bool m_isActive = false;
};

// A bond of any heroes of some countries and qualities, so many of them. Its holder counts if he is one of these.
class GameRedFetter : public GameFetter {
public:
    GameRedFetter(int heroId, int id);
    const std::string& getName() const override;
    bool isRed() const override { return true; }
    bool isContain(int heroId) const override;
    bool isCanActive() const override;
    AttributeMap getFetterAttr() const override;

private:
    const RedFetterConfig* m_config;
};
