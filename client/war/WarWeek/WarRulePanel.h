#pragma once

#include "Dialog.h"
#include "NodeView.h"
#include "WarWeek/EntrantTables.h"

// A page of a war's rules: titles, texts and rewards one below the other. Its class adds them in initNode().
class WarRuleNode : public NodeView {
public:
    WarRuleNode() { fileName = "LegionScene/NodeUI/WarRulePage"; }

protected:
    void addTitle(const std::string& title);
    void addText(const std::string& richText);
    using Rewards = std::vector<std::pair<int, int64_t>>;
    // The caption stands before the rewards; without one they take the whole row.
    void addRewards(const Rewards& rewards, const std::string& caption = "") { addRewards(rewards, 0, caption); }
    void addRewards(const WarRankReward& row, bool namesPlaces = true);
    void addRewards(const Rewards& rewards, int place, const std::string& caption);  // 1 to 3 have their metals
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

// Base of the rules of a weekly war, a page a tab: texts, and at last what the war pays.
//
//   void initNode() override {
//       setTitle(Serialize::text("WarRule_kingTitle"));
//       addPage("规则", [] { return create<WarRuleTextNode>(title, text); });
//       addPage("奖励", [] { return create<KingWarRuleRewardNode>(); });
//   }
class WarRulePanel : public Dialog {
protected:
    WarRulePanel() { fileName = "LegionScene/NodeUI/WarRule"; }
    void setTitle(const std::string& title);
    // The page is made when the player first opens it; the first one is open from the start.
    void addPage(const std::string& caption, std::function<std::shared_ptr<Node>()> make);
    std::shared_ptr<Node> createTabNode(const std::string& name) override { return m_pages.at(name)(); }

private:
    std::map<std::string, std::function<std::shared_ptr<Node>()>> m_pages;
};
