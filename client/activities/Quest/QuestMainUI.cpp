/*
 * Builds the missions dialog from a small table that ties each tab name to its button and page,
 * then selects the tab named in the arguments.
 */
#include "Quest/QuestMainUI.h"

#include <nlohmann/json.hpp>

#include "Util/Record.h"

REGISTER_DIALOG(QuestMainUI, "Quest.QuestMainUI");

void from_json(const nlohmann::json& json, QuestMainUI::Args& args) {
    args.tab = Record::textOr(json, "tab", args.tab);
}

void QuestMainUI::initNode() {
    m_tabNodeParent = &need("page");
    const struct {
        const char *name, *button, *page;
    } tabs[] = {{"daily", "daily", "Achieve.DailyTabNode"},
                {"main", "zhuxian", "Achieve.MainTabNode"},
                {"weekly", "weekly", "Achieve.WeeklyTabNode"},
                {"gongxun", "battle", "Achieve.GongXunTabNode"}};
    // The lambda copies the page pointer, since `tabs` is gone when a tab is opened later.
    for (const auto& tab : tabs)
        addTabButton(tab.name, need(tab.button), [this, page = tab.page] { return openTabNode(page) != nullptr; });
    selectTabButton(m_args.tab);
}
