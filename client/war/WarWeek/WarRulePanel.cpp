#include "WarWeek/WarRulePanel.h"

#include "Item/ItemRow.h"
#include "Serialize.h"
#include "platform/Layout.h"
#include "platform/ScrollView.h"
#include "platform/Widgets.h"

// ---------------------------------------------------------------- a page

void WarRuleNode::addTitle(const std::string& title) {
    const auto row = Layout::load("LegionScene/NodeUI/WarRuleTitle");
    row->need<Label>("name").setString(title);
    need<ScrollView>("list").pushNode(row);
}

void WarRuleNode::addText(const std::string& richText) {
    constexpr float kWidth = 740;
    const auto text = std::make_shared<Label>("", Label::Style{.size = 18, .width = kWidth});
    text->setRichText(richText);
    text->setName("name");
    const auto row = std::make_shared<Node>();
    row->setContentSize({kWidth, text->getContentSize().height});
    row->addChild(text);
    text->setPlacement({.left = 0});
    need<ScrollView>("list").pushNode(row);
}

std::string WarRuleNode::getPlaces(const WarRankReward& row) {
    const auto [first, last] = row.condition_list;
    return first == last ? Serialize::format("WarRule_place", first) : Serialize::format("WarRule_places", first, last);
}

void WarRuleNode::addRewards(const WarRankReward& row, bool namesPlaces) {
    const auto [first, last] = row.condition_list;
    addRewards(row.reward_list, first == last ? first : 0, namesPlaces ? getPlaces(row) : "");
}

void WarRuleNode::addRewards(const Rewards& rewards, int place, const std::string& caption) {
    constexpr size_t kMax = 6;
    constexpr Look kMetals[] = {Look::RankFirst, Look::RankSecond, Look::RankThird};
    const auto row = Layout::load("LegionScene/NodeUI/WarRuleReward");
    const bool hasMetal = place >= 1 && place <= 3;
    row->need("metal").setVisible(hasMetal);
    if (hasMetal) row->need<ThemeBox>("metal").setLook(kMetals[place - 1]);
    row->need<Label>("num").setString(caption);
    RewardList items;
    for (const auto& [id, count] : rewards) {
        if (items.size() < kMax) items.emplace_back(id, count);
    }
    row->need("wide").setVisible(caption.empty());
    row->need("narrow").setVisible(!caption.empty());
    row->need<ItemRow>(caption.empty() ? "wide" : "narrow").show(items);
    need<ScrollView>("list").pushNode(row);
}

void WarRuleTextNode::initNode() {
    addTitle(m_title);
    addText(m_text);
}

// ---------------------------------------------------------------- the dialog

void WarRulePanel::setTitle(const std::string& title) { need<Label>("title").setString(title); }

void WarRulePanel::addPage(const std::string& caption, std::function<std::shared_ptr<Node>()> make) {
    const std::string name = "tep" + std::to_string(m_pages.size() + 1);
    m_pages[name] = std::move(make);
    m_tabNodeParent = &need("page");
    auto& tab = need<TabButton>(name);
    tab.setString(caption);
    tab.setVisible(true);
    addTabButton(name, tab, [this, name] { return openTabNode(name) != nullptr; });
    if (m_pages.size() == 1) selectTabButton(name);
}
