#pragma once

#include <vector>

#include "Dialog.h"
#include "Equip/EquipTabNode.h"
#include "Hero/HeroManager.h"

// Where a piece of equipment grows: chosen at the left, from the heroes or from the bag, and grown in one of four tabs.
class EquipStrengthPanel : public Dialog, public EquipHost, public EquipObserver, public HeroObserver {
public:
    enum class EquipTabType {
        hero = 1,
        backpack = 2
    };
    enum class EquipSubTabType {
        Strength = 1,
        Ascend = 2,
        Clear = 3,
        UpLevel = 4
    };
    struct Args {
        EquipTabType tab = EquipTabType::hero;
        EquipSubTabType subTab = EquipSubTabType::UpLevel;
        int64_t equipUid = 0;
        int equipType = 0;  // the place of the hero's slot
        int heroId = 0;
    };
    explicit EquipStrengthPanel(Args args);

    int64_t getEquipUid() const override { return m_choice.uid; }
    int getEquipHeroId() const override;

    void onUpdateEquip(int64_t uid) override;
    void onAddEquip(int64_t uid) override;
    void onRemoveEquip(int64_t uid) override;
    void onEquipChanged(int heroId) override;  // both models tell it

protected:
    void initNode() override;
    void onOpen() override;
    std::shared_ptr<Node> createTabNode(const std::string& name) override;
    void onAddTabNode(Node& node, const std::string& name) override;

private:
    // What the player has chosen: a hero's slot, which may be empty, or a piece of the bag.
    struct Choice {
        int heroId = 0, pos = 0;
        int64_t uid = 0;
    };
    Choice slotOf(int heroId, int pos) const;
    void choose(Choice choice);
    void chooseFirst();
    void tapSlot(int heroId, int pos);
    void openChooser(int heroId, int pos);
    void takeOff(int heroId, int pos);
    void loadHeroes();
    void loadBag();
    void showHeroes();
    void showBag();
    void showList(EquipTabType list);
    void selectSubTab(EquipSubTabType tab);
    void refreshLists();
    void refreshTab();

    Args m_args;
    EquipTabType m_curType;
    EquipSubTabType m_curSubType;
    Choice m_choice;
    std::vector<int> m_heroIds;
    std::vector<int64_t> m_bag;  // uids
    EquipTabNode* m_tab = nullptr;
};
void from_json(const nlohmann::json& json, EquipStrengthPanel::Args& args);
