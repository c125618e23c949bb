#pragma once

#include <vector>

#include "Dialog.h"
#include "NodeView.h"

// Who may go on a crusade: those who have enough of what it asks for, and are at home.
class CrusadeHeroItemView : public NodeView {
public:
    struct Info {
        int heroId = 0, value = 0;  // of the attribute
        std::string attribute;
        bool isEnough = false, isBusy = false, isChosen = false;
    };
    explicit CrusadeHeroItemView(std::function<void(const Info&)> choose) : m_choose(std::move(choose)) {
        fileName = "MenuScene/NodeUI/TaskCrusadeHeroItem";
    }
    void setModel(const Info& info);

protected:
    void initData() override;

private:
    Info m_info;
    std::function<void(const Info&)> m_choose;
};

// Chooses the heroes of a crusade and sends them out.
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
    std::vector<CrusadeHeroItemView::Info> m_heroes;  // the best first
    std::vector<int> m_chosen;
};
