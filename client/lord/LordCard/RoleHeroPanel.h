#pragma once

#include <vector>

#include "Dialog.h"
#include "Hero/HeroCardNode.h"

// The list of another lord's heroes. It opens with a tap on the heroes on the lord's card.
class RoleHeroPanel : public Dialog {
public:
    struct Args {
        std::vector<HeroCardNode::Info> heroes;
    };
    explicit RoleHeroPanel(Args args);

protected:
    void initNode() override;

private:
    Args m_args;
};
