#include "Warfare/WarfarePanel.h"

#include "Stage/ChallengeStageManager.h"
#include "Territory/TerrBuildManager.h"
#include "Territory/TerrBuildingJiaoChang.h"
#include "Warfare/TeamCampaignConfig.h"
#include "platform/Label.h"
#include "platform/Layout.h"
#include "platform/ScrollView.h"

REGISTER_DIALOG(WarfarePanel, "Warfare.WarfarePanel");

void from_json(const nlohmann::json& json, WarfarePanel::Args& args) {
    if (!json.contains("arg")) return;
    args.campaignId = json["arg"].value("id", 0);
    args.childArg = json["arg"].value("childArg", nlohmann::json());
}

void WarfarePanel::initNode() {
    auto& list = need<ScrollView>("list");
    const auto& ground = dynamic_cast<const TerrBuildingJiaoChang&>(
        *TerrBuildManager::instance().getBuildByType(TerrBuildType::kJiaoChang));
    for (const TeamCampaignConfig& row : TeamCampaignConfig::rows()) {
        if (!ground.getWarfare(row.id)->isOpen) continue;
        const std::shared_ptr<Node> view = Layout::load("MenuScene/NodeUI/WarfareItem");
        view->need<Label>("name").setString(row.name);
        view->need<Label>("desc").setString(row.desc);
        view->need("enter").onTap([this, id = row.id] { openCampaign(id, nullptr); });
        list.pushNode(view);
    }
}

void WarfarePanel::onOpen() {
    Dialog::onOpen();
    if (m_args.campaignId > 0) openCampaign(m_args.campaignId, m_args.childArg);
}

void WarfarePanel::openCampaign(int id, const nlohmann::json& argument) {
    if (id == ChallengeStageManager::kCampaign)
        openDialog("Stage.ChallengeMapPanel", argument);
    else
        tellNotOpen(std::to_string(id));
}
