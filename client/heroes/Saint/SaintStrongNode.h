#pragma once

#include <map>

#include "Hero/HeroManager.h"
#include "NodeView.h"

// The six strongest heroes (最强战力) and a progress bar for each way to raise their fight power. Its button opens the
// hero with the least progress. The node has no name, so paths find its children directly below the parent.
class SaintStrongNode : public NodeView {
public:
    SaintStrongNode() { fileName = "MenuScene/NodeUI/ZuiQiangZhanLiNode"; }

    struct Progress {
        double percent = 0;          // above 100 is possible
        std::map<int, double> each;  // value of each hero, by hero type
        bool isOpen = false;         // false while no hero can use this way to raise the fight power
    };
    static Progress progressOf(SaintPowerAction action, const std::vector<const Hero*>& heroes);

protected:
    void initData() override;
    void refreshNode() override;

private:
    void refresh();
    void improve(SaintPowerAction action);
};
