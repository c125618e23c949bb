#pragma once

#include "Dialog.h"
#include "PlanShop/PlanShopUtil.h"

// What a stratagem does and costs. It is used if the player holds one, else bought for that.
class UsePlanPanel : public Dialog {
public:
    struct Args {
        JiCeType plan = JiCeType::kCaiYuanGunGun;
        int num = 1;
    };
    explicit UsePlanPanel(Args args) : m_args(args) {
        fileName = "MenuScene/NodeUI/UsePlanPanel";
        isQuickExit = true;
    }

protected:
    void initNode() override;

private:
    void use();
    Args m_args;
};
void from_json(const nlohmann::json& json, UsePlanPanel::Args& args);
