/*
 * Builds four tabs whose keys "1" to "4" are also the numbers of RankType, so that createTabNode()
 * can turn a key straight into the type of its page.
 */
#include "Rank/RankMainPanel.h"

#include "Rank/RankBaseUI.h"
#include "Serialize.h"
#include "platform/Label.h"

REGISTER_DIALOG(RankMainPanel, "Rank.RankMainPanel");

void RankMainPanel::initNode() {
    // Another ranking needs a higher bound here, a "tab" node and a title text with its number.
    for (int type = 1; type <= 4; ++type) {
        const std::string key = std::to_string(type);
        addTabButton(key, need("tab" + key), [this, key] {
            need<Label>("title").setString(Serialize::text("Rank_title" + key));
            return openTabNode(key) != nullptr;
        });
    }
    selectTabButton("1");
}

std::shared_ptr<Node> RankMainPanel::createTabNode(const std::string& name) {
    auto page = create<RankBaseUI>(static_cast<RankType>(std::stoi(name)));
    page->setName("page" + name);
    return page;
}

// Deletes the loaded rows, so that the dialog loads current ones when it opens again.
void RankMainPanel::onExit() {
    Dialog::onExit();
    RankManager::instance().clearInfo();
}
