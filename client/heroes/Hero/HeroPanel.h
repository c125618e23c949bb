#pragma once

#include <nlohmann/json.hpp>
#include <string>
#include <vector>

#include "Dialog.h"
#include "Equip/EquipManager.h"
#include "Fabao/FabaoManager.h"
#include "Hero/HeroManager.h"

class AttrListNode;

// One hero: his card or his attributes, and in tabs all that makes him stronger. Two arrows page on to the next ones.
class HeroPanel : public Dialog, public HeroObserver, public EquipObserver, public FabaoObserver {
public:
    struct Args {
        int heroId = 0;             // by default the best one
        std::string tab = "equip";  // skill, armType, legion, fate, refine, tactics
        std::vector<int> heroList;  // whom the arrows show; by default all, the best first
        // Another dialog that opens over this one.
        struct {
            std::string name;
            nlohmann::json arg;
            FIELDS(name, arg);
        } openDialog;
        FIELDS(heroId, tab, heroList, openDialog);
    };
    explicit HeroPanel(Args args);
    void onEnter() override;
    void onExit() override;
    int getHeroId() const { return m_heroId; }

    void onHeroInfoChanged(int heroId) override { refreshFor(heroId); }
    void onUpgradeStarLv(int heroId) override;
    void onUpgradeQuality(int heroId) override;
    void onUpgradeLevel(int heroId) override;
    void onDeputyChanged(int heroId) override { refreshFor(heroId); }
    void onEquipChanged(int heroId) override { refreshFor(heroId); }
    void onAddAttrPoint(int heroId) override { refreshFor(heroId); }
    void onClearAttrPoint(int heroId) override { refreshFor(heroId); }
    void onTrainSoilder(int heroId, int) override { refreshFor(heroId); }
    void onUpPhaseSoilder(int heroId, int) override { refreshFor(heroId); }
    void onAttachSoilder(int heroId, int) override { refreshFor(heroId); }
    void onUpdateSoilderAttr() override { refresh(); }
    void onHeroReset(int heroId) override { refreshFor(heroId); }
    void onGetForceAwake(int heroId) override { refreshFor(heroId); }
    void onEquipPsvSkill(int heroId, int) override { refreshFor(heroId); }
    void onTransPsvSkill(int sourceId, int targetId) override;
    void onUpgradeSaintLev() override { refresh(); }
    void onRefineWearReply(int) override { refresh(); }
    void onRefineUpgradeReply(int) override { refresh(); }
    void onRefineOneKeyWearReply(int) override { refresh(); }
    void onTacticsChanged() override { refresh(); }
    void onStrengthLevel(int64_t uid, bool) override { refreshForEquip(uid); }
    void onEquipUpLevel(int64_t uid) override { refreshForEquip(uid); }
    void onFabaoDataChanged(int64_t uid) override;

protected:
    void initNode() override;
    void initListener() override;
    void onAddTabNode(Node& page, const std::string& name) override;
    void onTabNodeSwitchIn(Node& page, const std::string& name) override;

private:
    void initTabs();
    std::string lockOf(const std::string& tab) const;
    void page(int step);
    void switchAttributes();
    void openReset();
    void playVoice();
    void refresh();
    void refreshFor(int heroId);
    void refreshForEquip(int64_t uid);

    Args m_args;
    int m_heroId = 0;
    int m_voice = 0;
    AttrListNode* m_attributes = nullptr;
};
