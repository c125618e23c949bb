/*
 * Lists the campaigns that are open at the drill ground and leads into them. initNode builds one
 * entry for each open row, and onOpen goes straight on to a campaign if the arguments name one.
 * Both ways end in openCampaign, which picks the dialog by id.
 */
#include <nlohmann/json.hpp>

#include "Dialog.h"
#include "Stage/ChallengeStageManager.h"
#include "Territory/TerrBuildManager.h"
#include "Territory/TerrBuildingJiaoChang.h"
#include "Warfare/TeamCampaignConfig.h"
#include "platform/Label.h"
#include "platform/Layout.h"
#include "platform/ScrollView.h"

// The campaigns that begin at the drill ground.
class WarfarePanel : public Dialog {
public:
    struct Args {
        // A campaign that is opened at once, with its own argument.
        struct {
            // 0 opens just the list.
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
REGISTER_DIALOG(WarfarePanel, "Warfare.WarfarePanel");

void WarfarePanel::initNode() {
    auto& list = need<ScrollView>("list");
    // The drill ground must exist and be of this class: the pointer is dereferenced unchecked, and
    // a reference cast throws std::bad_cast on a mismatch.
    const auto& ground = dynamic_cast<const TerrBuildingJiaoChang&>(
        *TerrBuildManager::instance().getBuildByType(TerrBuildType::kJiaoChang));
    for (const TeamCampaignConfig& row : TeamCampaignConfig::rows()) {
        if (!ground.getWarfare(row.id)->isOpen) continue;
        const std::shared_ptr<Node> view = Layout::load("MenuScene/NodeUI/WarfareItem");
        view->need<Label>("name").setString(row.name);
        view->need<Label>("desc").setString(row.desc);
        // From the list a campaign gets a null argument; childArg goes only with the one named in
        // the arguments.
        view->need("enter").onTap([this, id = row.id] { openCampaign(id, nullptr); });
        list.pushNode(view);
    }
}

void WarfarePanel::onOpen() {
    Dialog::onOpen();
    if (m_args.arg.id > 0) openCampaign(m_args.arg.id, m_args.arg.childArg);
}

void WarfarePanel::openCampaign(int id, const nlohmann::json& argument) {
    if (id == ChallengeStageManager::kCampaign)
        openDialog("Stage.ChallengeMapPanel", argument);
    else
        tellNotOpen(std::to_string(id));
}
