/*
 * Chooses the page's layout, preferring the one that the activity names for the tab, and fills in
 * the title and period.
 */
#include "Gifts/GiftPage.h"

#include "platform/Label.h"

GiftPage::GiftPage(Args args, const char* layout) : ActivityPage(args) {
    const ActivityBase* model = activity();
    const std::string own = model ? model->getCSFileName(args.tab) : "";
    fileName = own.empty() ? layout : own;
}

void GiftPage::onEnter() {
    ActivityPage::onEnter();
    const ActivityBase* model = activity();
    if (!model) return;
    need<Label>("act_title").setString(model->getName(m_args.tab));
    if (auto* period = find<Label>("time")) period->setString(model->getPeriod());
    // A negative end time hides the timer; layouts may omit it.
    if (Node* timer = find("timer")) timer->setVisible(model->getEndTime() >= 0);
}
