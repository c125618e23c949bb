#pragma once

#include <vector>

#include "Dialog.h"
#include "Hero/HeroCardNode.h"

// The dialog with all heroes of another lord. A button on the lord's card opens it.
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
