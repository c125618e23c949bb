#include "Stage/ChallengeConfirmPanel.h"

#include <nlohmann/json.hpp>

REGISTER_DIALOG(ChallengeConfirmPanel, "Stage.ChallengeConfirmPanel");

void from_json(const nlohmann::json& json, ChallengeConfirmPanel::Args& args) {
    args.simple = json.value("simple", "");
}
