#pragma once

#include <vector>

#include "Dialog.h"
#include "NodeView.h"

// A hero in the list of the CrusadeHeroPanel. The player can choose him if his attribute is high enough and he doesn't
// belong to another crusade. Heroes belong to a crusade until its reward is taken.
class CrusadeHeroItemView : public NodeView {
public:
    struct Info {
        int heroId = 0, value = 0;  // `value`: his value of the attribute that the crusade requires
        std::string attribute;
        bool isEnough = false, isBusy = false, isChosen = false;
    };
    explicit CrusadeHeroItemView(std::function<void(const Info&)> choose) : m_choose(std::move(choose)) {
        fileName = "MenuScene/NodeUI/TaskCrusadeHeroItem";
    }
    void setModel(const Info& info);

protected:
    void initNode() override;

private:
    Info m_info;
    std::function<void(const Info&)> m_choose;
};

// The dialog in which the player chooses the heroes for a crusade (讨伐) and sends them out (出征).
class CrusadeHeroPanel : public Dialog {
public:
    struct Args {
        int crusadeId = 0;
        FIELDS(named("crusadeItemId", crusadeId));
    };
    explicit CrusadeHeroPanel(Args args) : m_args(args) { fileName = "MenuScene/NodeUI/TaskCrusadeHero"; }

protected:
    void initNode() override;

private:
    void choose(const CrusadeHeroItemView::Info& hero);
    void refresh();
    void sendOut();

    const Args m_args;
    size_t m_needed = 0;
    std::vector<CrusadeHeroItemView::Info> m_heroes;  // the highest value first
    std::vector<int> m_chosenHeroes;
};
