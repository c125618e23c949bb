#pragma once

#include <string>

#include "Dialog.h"
#include "Hero/HeroManager.h"

// A dialog about one type of a hero's troops. It closes by itself when there is no such hero.
class TroopPanel : public Dialog, public HeroObserver {
public:
    struct Args {
        int heroId = 0;
        int type = SoilderType::kShield;
        int armId = 0;  // one of its awakened arms, of ArmDetailsConfig
        // Tables know the type by older names, too.
        FIELDS(heroId, type, named("soilderId", type), named("awakeSoilderId", type), named("detailId", armId));
    };
    void onValuesChanged(int heroId) override {
        if (heroId == m_args.heroId) refresh();
    }

protected:
    TroopPanel(const Args& args, const char* layout) : m_args(args) { fileName = layout; }
    void initNode() final;
    virtual void initTroop() {}  // once, when the hero is there
    virtual void refresh() = 0;

    const Hero& hero() const { return *HeroManager::instance().getHero(m_args.heroId); }
    const Soilder& troop() const { return hero().getSoilder(m_args.type); }
    const AwakeSoilser& awakening() const { return hero().getAwakeSoilder(m_args.type); }
    bool isAbout(int heroId, int type) const { return heroId == m_args.heroId && type == m_args.type; }

    const Args m_args;
};

// The skill of an awakened arm, in the children `skill` (its cell, which explains it), `skillName` and, where there is
// room for it, `skillDesc`.
void showArmSkill(const Node& block, const ArmDetailsConfig& arm);
