#pragma once

#include <nlohmann/json.hpp>

#include "Dialog.h"

// The campaigns that begin at the drill ground.
class WarfarePanel : public Dialog {
public:
    struct Args {
        // A campaign that is opened at once, with its own argument.
        struct {
            int id = 0;
            nlohmann::json childArg;
            FIELDS(id, childArg);
        } arg;
        FIELDS(arg);
    };
    explicit WarfarePanel(Args args) : m_args(std::move(args)) { fileName = "MenuScene/NodeUI/WarfarePanel"; }

protected:
    void initNode() override;
    void onOpen() override;

private:
    void openCampaign(int id, const nlohmann::json& argument);

    const Args m_args;
};
