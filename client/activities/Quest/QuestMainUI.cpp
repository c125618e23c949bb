#include "Quest/QuestMainUI.h"

#include <nlohmann/json.hpp>

REGISTER_DIALOG(QuestMainUI, "Quest.QuestMainUI");

void QuestMainUI::initNode() {
    m_tabNodeParent = &need("page");
    const struct {
        const char *name, *button, *page;
    } tabs[] = {{"daily", "daily", "Achieve.DailyTabNode"},
                {"main", "zhuxian", "Achieve.MainTabNode"},
                {"weekly", "weekly", "Achieve.WeeklyTabNode"},
                {"gongxun", "battle", "Achieve.GongXunTabNode"}};
    for (const auto& tab : tabs)
        addTabButton(tab.name, need(tab.button), [this, page = tab.page] { return openTabNode(page) != nullptr; });
    selectTabButton(m_args.tab);
}
