#include <nlohmann/json.hpp>

#include "Dialog.h"

// A dialog (任务) with tabs for daily quests, main missions, vitality and merit. At present, no button or table opens
// it: the home screen uses AchieveMainPanel.
class QuestMainUI : public Dialog {
public:
    struct Args {
        std::string tab = "daily";  // the first tab: "daily", "main", "weekly" or "gongxun"
        FIELDS(tab);
    };
    explicit QuestMainUI(Args args) : m_args(std::move(args)) { fileName = "MenuScene/NodeUI/QuestMain"; }

protected:
    void initNode() override;

private:
    const Args m_args;
};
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
