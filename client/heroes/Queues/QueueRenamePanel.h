#pragma once

#include <functional>

#include "Dialog.h"
#include "Queues/HeroListManager.h"

// Asks for a new name: of a hero queue, a troop, the lord himself.
class QueueRenamePanel : public Dialog, public HeroListObserver {
public:
    struct Args {
        std::string defaultStr, title;
        int maxLength = 0;  // that can be typed
        int64_t cost = 0;   // in diamonds
        std::string desc;   // what they are for
        std::function<void(const std::string&)> renameHandler;
    };
    explicit QueueRenamePanel(Args args);
    void onEditList(int) override { close(); }
    void setRenameHandler(std::function<void(const std::string&)> handler) {
        m_args.renameHandler = std::move(handler);
    }

protected:
    void initNode() override;

private:
    void confirm();
    void rename(const std::string& name);
    Args m_args;
};
