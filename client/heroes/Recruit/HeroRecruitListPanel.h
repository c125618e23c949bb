#pragma once

#include <functional>
#include <vector>

#include "Dialog.h"
#include "NodeView.h"

class AttrListNode;

// A hero of the catalogue as he is when he joins; who isn't owned lies in the dark.
class RecruitHeroView : public NodeView {
public:
    explicit RecruitHeroView(std::function<void(int heroId)> onSelect = nullptr);
    void setModel(int heroId);

private:
    std::function<void(int)> m_onSelect;
};

// Every hero who can be recruited, by country.
class HeroRecruitListPanel : public Dialog {
public:
    HeroRecruitListPanel() { fileName = "GameScene/NodeUI/HeroRecruitList"; }

protected:
    void initNode() override;

private:
    void showCountry(int country);
    std::vector<int> m_heroes;  // the best first
};

// One of them: his skill, his bonds, how he grows.
class RecruitHeroPanel : public Dialog {
public:
    struct Args {
        int heroId = 0;
        std::vector<int> heroList;  // whom the arrows show
    };
    explicit RecruitHeroPanel(Args args);
    void onExit() override;

protected:
    void initNode() override;

private:
    void page(int step);
    void switchAttributes();
    void refresh();

    Args m_args;
    int m_voice = 0;
    AttrListNode* m_attributes = nullptr;
};
