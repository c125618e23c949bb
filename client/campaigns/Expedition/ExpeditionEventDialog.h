#pragma once

#include "Dialog.h"
#include "Expedition/ExpeditionManager.h"

// Base of the dialogs about an event of the expedition. They ask what there is to it, show it as soon as it is known,
// and go with the event.
class ExpeditionEventDialog : public Dialog, public ExpeditionObserver {
public:
    using Args = ExpeditionEventId;
    void onEnter() override;
    void onGetExpeditionInfo() override { refreshOrClose(); }
    void onGetEventInfo(const ExpeditionEventId& event) override {
        if (event == m_event) refresh();
    }
    void onRemoveEvent() override { refreshOrClose(); }

protected:
    explicit ExpeditionEventDialog(const ExpeditionEventId& event) : m_event(event) {}
    virtual void refresh() = 0;
    virtual std::string getTitle() const;
    virtual bool staysWithoutEvent() const { return false; }  // for a last look at it
    virtual bool asksAgain() const { return false; }          // each time that it opens
    static ExpeditionManager& manager() { return ExpeditionManager::instance(); }
    // Null until it is known, and once the event is gone.
    template <class Content>
    const Content* getContent() const {
        const ExpeditionEvent* event = manager().getEvent(m_event);
        return event ? event->getContent<Content>() : nullptr;
    }

    const ExpeditionEventId m_event;

private:
    void refreshOrClose();
};
