/*
 * Opens the pages of activities on the tabs of a dialog and keeps them up to date. A tab's key is
 * split into an activity and a page number; the activity names the class of the page, which is
 * then created through the registry. Once entered, a page observes its activity and refreshes when
 * that changes. While a draw is running, the page locks the hall around it, so that neither the
 * tab nor the dialog can be left.
 */
#include "Activity/ActivityHall.h"

#include <nlohmann/json.hpp>

#include "Serialize.h"
#include "UI/PopDialogManager.h"
#include "Util/TimeText.h"
#include "platform/Label.h"
#include "platform/Theme.h"

// Without an activity, only the manager is observed, but refresh() is still called, so overrides
// must expect activity() to return null. The last call fills in the countdown at once instead of
// at the next update.
void ActivityPage::onEnter() {
    NodeUI::onEnter();
    observe(ActivityManager::instance());
    if (ActivityBase* model = activity()) observe(*model);
    refresh();
    onUpdateActivity(m_args.activityId);
}

void ActivityPage::onUpdateActivity(int) {
    const ActivityBase* model = activity();
    if (auto* left = find<Label>("timer.time"); left && model)
        left->setString(formatDTime(Serialize::text("activity_BaseTabs_1_c"), model->getLeftTime()));
}

bool ActivityPage::refuseOver() const {
    if (isOver()) g_scene->showTipByKey("activity_FestivalPanel_3");
    return isOver();
}

// The page is held weakly, so that a pending question doesn't keep a closed page alive. lock()
// must come first, because isOver() uses `this`.
std::function<bool()> ActivityPage::makeOfferCheck() const {
    return [page = std::weak_ptr(shared_from_this()), this] { return page.lock() && !isOver(); };
}

ActivityHall* ActivityPage::getHall() const {
    for (Node* node = getParent(); node; node = node->getParent()) {
        if (auto* hall = dynamic_cast<ActivityHall*>(node)) return hall;
    }
    return nullptr;
}
void ActivityPage::holdNews(bool holds) {
    g_scene->setIsEnableShowTips(!holds);
    PopDialogManager::instance().setHeld(holds);
}
void ActivityPage::setIsRunning(bool isRunning) {
    if (ActivityHall* hall = getHall()) hall->setIsRunning(isRunning);
    // Outside a hall there is nothing to lock, but news is still held back.
    holdNews(isRunning);
}
void ActivityPage::openTab(const std::string& key) {
    if (ActivityHall* hall = getHall()) hall->selectTabButton(key);
}

void ActivityHall::initNode() {
    m_tabNodeParent = &need("page");
    need("close").onTap([this] {
        if (!m_isRunning) close();
    });
    observe(ActivityManager::instance());
}

void ActivityHall::addActivityTab(const std::string& key, Node& button) {
    addTabButton(key, button, [this, key] { return open(key); });
}

bool ActivityHall::open(const std::string& key) {
    if (m_isRunning) return false;
    const ActivityTab tab = ActivityTab::of(key);
    if (const std::string refusal = getRefusal(tab); !refusal.empty()) {
        g_scene->showTips(refusal);
        return false;
    }
    if (ActivityBase* activity = ActivityManager::instance().getActivity(tab.activityId)) activity->updateInfo();
    if (!openTabNode(key)) closeTabNode();  // the activity doesn't exist or has no page
    return true;
}

std::shared_ptr<Node> ActivityHall::createTabNode(const std::string& key) {
    const ActivityTab tab = ActivityTab::of(key);
    const ActivityBase* activity = ActivityManager::instance().getActivity(tab.activityId);
    const Registry::Entry* page = activity ? Registry::find(activity->getUITypeName(tab.index)) : nullptr;
    if (!page) return nullptr;
    // For the key "19@2", the page gets activityId 19 and tab 2, and its `head` shows
    // MenuScene/act_head_19.jpg.
    const auto node = page->make({{"activityId", tab.activityId}, {"tab", tab.index}});
    node->setContentSize(m_tabNodeParent->getContentSize());
    if (auto* head = node->find<Field>("head"))
        head->setImage("MenuScene/act_head_" + std::to_string(tab.activityId) + ".jpg");
    return node;
}

void ActivityHall::onTabNodeSwitchIn(Node& page, const std::string&) { page.setName(Registry::nameOf(typeid(page))); }
void ActivityHall::onTabNodeSwitchOut(Node& page, const std::string& key) { page.setName("page" + key); }
