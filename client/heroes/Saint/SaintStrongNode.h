#pragma once

#include <map>

#include "Hero/HeroManager.h"
#include "NodeView.h"

// The six strongest heroes, and how far they are in each of the ways to more power. Each way leads to the hero who is
// behind. Its children are found as those of the panel that it fills.
class SaintStrongNode : public NodeView {
public:
    SaintStrongNode() { fileName = "MenuScene/NodeUI/ZuiQiangZhanLiNode"; }

    struct Progress {
        double percent = 0;          // may exceed 100
        std::map<int, double> each;  // by hero
        bool isOpen = false;         // whether there is anything to reach yet
    };
    static Progress progressOf(SaintPowerAction action, const std::vector<const Hero*>& heroes);

protected:
    void initData() override;
    void refreshNode() override;

private:
    void refresh();
    void improve(SaintPowerAction action);
};
