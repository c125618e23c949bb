#pragma once

#include "Dialog.h"
#include "NodeView.h"
#include "shared/war/EntrantTables.h"

// A page of a WarRulePanel: a list of titles, texts and rewards. Subclasses add them in initNode().
class WarRuleNode : public NodeView {
public:
    WarRuleNode() { fileName = "LegionScene/NodeUI/WarRulePage"; }

protected:
    void addTitle(const std::string& title);
    void addText(const std::string& richText);
    using Rewards = std::vector<std::pair<int, int64_t>>;
    // The caption is shown to the left of the rewards. Without a caption, the rewards use the whole row.
    void addRewards(const Rewards& rewards, const std::string& caption = "") { addRewards(rewards, 0, caption); }
    void addRewards(const WarRankReward& row, bool namesPlaces = true);
    // Places 1 to 3 have a golden, silver or bronze background.
    void addRewards(const Rewards& rewards, int place, const std::string& caption);
    static std::string getPlaces(const WarRankReward& row);
};

class WarRuleTextNode : public WarRuleNode {
public:
    WarRuleTextNode(std::string title, std::string text) : m_title(std::move(title)), m_text(std::move(text)) {}

protected:
    void initNode() override;

private:
    const std::string m_title, m_text;
};

// Base class for dialogs with rules and rewards, for example those of a war or of the peak arena. Each tab has a page.
//
//   void initNode() override {
//       setTitle(Serialize::text("WarRule_kingTitle"));
//       addPage("规则", [=] { return create<WarRuleTextNode>(title, text); });
//       addPage("奖励", [] { return create<KingWarRuleRewardNode>(); });
//   }
class WarRulePanel : public Dialog {
protected:
    WarRulePanel() { fileName = "LegionScene/NodeUI/WarRule"; }
    void setTitle(const std::string& title);
    // Adds a tab. `make` creates its page when the tab is first selected. The first tab is selected at once.
    void addPage(const std::string& caption, std::function<std::shared_ptr<Node>()> make);
    std::shared_ptr<Node> createTabNode(const std::string& name) override { return m_pages.at(name)(); }

private:
    std::map<std::string, std::function<std::shared_ptr<Node>()>> m_pages;
};
