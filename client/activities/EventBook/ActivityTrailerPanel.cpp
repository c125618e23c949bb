/*
 * Shows the event book as one tab per entry and keeps its red dots up to date. The entries are
 * read once when the dialog is created, and a tab's key is its position in that list, counted from
 * 1. Choosing a tab goes through select, which marks the entry as seen before the page opens, and
 * createTabNode then builds the page from the same entry. A page with a countdown updates it every
 * second.
 */
#include "EventBook/ActivityTrailerPanel.h"

#include <algorithm>

#include "Player/DayEvents.h"
#include "RedDot/RedDotManager.h"
#include "Util/NodeUtil.h"
#include "Util/TimeText.h"
#include "platform/Flow.h"
#include "platform/Sprite.h"
#include "platform/Theme.h"
#include "platform/Widgets.h"

REGISTER_DIALOG(ActivityTrailerPanel, "NewActivity.ActivityTrailerPanel");
REGISTER_VIEW(ActivityTrailerBtn, "NewActivity.ActivityTrailerBtn");

namespace {
// The dot is checked again when a page is opened and when the day changes, since isNew compares
// calendar days.
const RedDot bookDot({
    .node = "sceneUI.huodong.event",
    .events = {activity_trailer_state_changed, day_passed},
    .check = [] { return std::ranges::any_of(ActivityTrailer::getList(), &ActivityTrailer::isNew); },
});
}  // namespace

// ---------------------------------------------------------------- book

ActivityTrailerPanel::ActivityTrailerPanel() : m_entries(ActivityTrailer::getList()) {
    fileName = "MenuScene/NodeUI/EventList1";
}

void ActivityTrailerPanel::initNode() {
    constexpr Size kSize{140, 54};
    m_tabNodeParent = &need("page");
    Node& tabs = need("tabs");
    for (const ActivityTrailer& entry : m_entries) {
        // The position is taken before the tab is added, so the first tab gets "1". Both select
        // and createTabNode subtract 1 again: "3" leads to m_entries[2]. This holds only if the
        // node "tabs" has no children at the start.
        const std::string position = std::to_string(tabs.getChildren().size() + 1);
        auto& tab = tabs.add(create<TabButton>(entry.getConfig().name, TabButton::Kind::Side, kSize));
        tab.setName("act" + std::to_string(entry.getId()));
        refreshRedDot(tab, entry.isNew());
        addTabButton(position, tab, [this, position] { return select(position); });
    }
    selectTabButton("1");
}

bool ActivityTrailerPanel::select(const std::string& position) {
    const ActivityTrailer& entry = m_entries[std::stoul(position) - 1];
    // The visit must be saved before the event is sent, because the check of bookDot reads the
    // saved record to decide whether the dot stays.
    entry.setSeen();
    refreshRedDot(need("tabs.act" + std::to_string(entry.getId())), false);
    EventDispatcher::instance().dispatcher(activity_trailer_state_changed);
    return openTabNode(position);
}

std::shared_ptr<Node> ActivityTrailerPanel::createTabNode(const std::string& position) {
    const ActivityTrailer& entry = m_entries[std::stoul(position) - 1];
    const auto page = create<ActivityTrailerBaseNode>(entry);
    page->setName("event" + std::to_string(entry.getId()));  // a name for each page, because they have the same class
    return page;
}

// ---------------------------------------------------------------- pages

ActivityTrailerBaseNode::ActivityTrailerBaseNode(const ActivityTrailer& entry) : m_entry(entry) {
    fileName = "MenuScene/NodeUI/" + entry.getConfig().ui_file.cs;
}

void ActivityTrailerBaseNode::initNode() {
    const EventListConfig& config = m_entry.getConfig();
    // Each entry names its own layout, and a layout may lack some of these labels. Texts without a
    // label are skipped.
    const auto write = [this](const char* name, const std::string& text) {
        if (auto* label = find<Label>(name)) label->setString(text);
    };
    write("act_title", config.name);
    write("guize_title", config.rule_dot_title);
    write("guize_text", config.rule_text);
    write("rule_time", config.rule_time_desc);
    write("reward_title", config.reward_dot_title);
    write("reward_desc", config.reward_desc);
    if (auto* head = find<Field>("head")) head->setImage(config.ui_file.bg);
}

void ActivityTrailerBaseNode::initListener() {
    // Layouts without the node "time" have no countdown. They must leave here, because refreshTime
    // requires the digit labels.
    if (!find("time")) return;
    // Fills the digits at once, since the timer is set to an interval of one second.
    refreshTime();
    setTimer(1, [this] { refreshTime(); }, "time", Timer::kForever);
}

// Each unit of time has two digits, and each digit has its own plate.
void ActivityTrailerBaseNode::refreshTime() {
    const DayTime left = getFormatDtime(m_entry.getLeftTime());
    for (const auto& [unit, value] : {std::pair("day", left.days), std::pair("hour", left.hours),
                                      std::pair("mine", left.minutes), std::pair("second", left.seconds)}) {
        const std::string place = std::string("time.") + unit;
        // A value of 37 gives 3 and 7, and 5 gives 0 and 5. Hundreds are dropped, so 123 days
        // appear as 23.
        need<Label>(place + ".bg1.num").setString(std::to_string(value / 10 % 10));
        need<Label>(place + ".bg2.num").setString(std::to_string(value % 10));
    }
}
