#include "Expedition/ExpeditionEventDialog.h"

#include "platform/Label.h"

void ExpeditionEventDialog::onEnter() {
    Dialog::onEnter();
    observe(manager());
    const ExpeditionEvent* event = manager().getEvent(m_event);
    if (!event) return close();
    need<Label>("title").setString(getTitle());
    refresh();
    if (!event->hasContent() || asksAgain()) manager().onGetEventInfoRequest(m_event);
}

void ExpeditionEventDialog::refreshOrClose() {
    if (manager().getEvent(m_event))
        refresh();
    else if (!staysWithoutEvent())
        close();
}

std::string ExpeditionEventDialog::getTitle() const {
    const ExpeditionEvent* event = manager().getEvent(m_event);
    return event ? event->getName() : "";
}
