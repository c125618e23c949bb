#pragma once

#include <nlohmann/json.hpp>

#include "Dialog.h"

// The campaigns that begin at the drill ground.
class WarfarePanel : public Dialog {
public:
    struct Args {
        int campaignId = 0;  // is opened at once, with its own argument
        nlohmann::json childArg;
    };
    explicit WarfarePanel(Args args) : m_args(std::move(args)) { fileName = "MenuScene/NodeUI/WarfarePanel"; }

protected:
    void initNode() override;
    void onOpen() override;

private:
    void openCampaign(int id, const nlohmann::json& argument);

    const Args m_args;
};
// As queues have it: {"tabIndex": 1, "arg": {"id": 4, "childArg": {...}}}
void from_json(const nlohmann::json& json, WarfarePanel::Args& args);
