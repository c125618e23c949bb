#pragma once

#include "Dialog.h"
#include "Expedition/ExpeditionManager.h"

// Base class of the dialogs about an event of the expedition. They request the content of the event, show it when it
// has arrived, and close when the event is removed.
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
    // true: the dialog stays open after the event has been removed.
    virtual bool staysWithoutEvent() const { return false; }
    virtual bool asksAgain() const { return false; }  // true: requests the content each time the dialog opens
    static ExpeditionManager& manager() { return ExpeditionManager::instance(); }
    // Returns null until the content has arrived, and after the event has been removed.
    template <class Content>
    const Content* getContent() const {
        const ExpeditionEvent* event = manager().getEvent(m_event);
        return event ? event->getContent<Content>() : nullptr;
    }

    const ExpeditionEventId m_event;

private:
    void refreshOrClose();
};
