#pragma once

#include <string>

#include "Dialog.h"
#include "Hero/HeroManager.h"
#include "Util/FindIn.h"

// Base class of the dialogs about one troop type of a hero. If the hero doesn't exist, the dialog closes immediately.
class TroopPanel : public Dialog, public HeroObserver {
public:
    struct Args {
        int heroId = 0;
        int type = SoilderType::kShield;
        int armId = 0;  // id of an awakened troop in ArmDetailsConfig
        // In JSON arguments, `type` can also be called "soilderId" or "awakeSoilderId".
        FIELDS(heroId, type, named("soilderId", type), named("awakeSoilderId", type), named("detailId", armId));
    };
    void onValuesChanged(int heroId) override {
        if (heroId == m_args.heroId) refresh();
    }

protected:
    TroopPanel(const Args& args, const char* layout) : m_args(args) { fileName = layout; }
    void initNode() final;
    virtual void initTroop() {}  // called once, if the hero exists
    virtual void refresh() = 0;

    const Hero& hero() const { return mustExist(HeroManager::instance().getHero(m_args.heroId)); }
    const Soilder& troop() const { return hero().getSoilder(m_args.type); }
    const AwakeSoilser& awakening() const { return hero().getAwakeSoilder(m_args.type); }
    bool isAbout(int heroId, int type) const { return heroId == m_args.heroId && type == m_args.type; }

    const Args m_args;
};

// Shows the skill of an awakened troop in the children `skill` and `skillName`, and in `skillDesc` if there is one. A
// tap on `skill` shows all levels.
void showArmSkill(const Node& block, const ArmDetailsConfig& arm);
