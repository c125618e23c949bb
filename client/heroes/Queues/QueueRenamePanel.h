#pragma once

#include <functional>

#include "Dialog.h"
#include "Queues/HeroListManager.h"

// Asks for a new name (修改名字) for a hero queue, a formation or the lord.
class QueueRenamePanel : public Dialog, public HeroListObserver {
public:
    struct Args {
        std::string defaultStr, title;
        int maxLength = 0;  // limit for typing; 0: none
        int64_t cost = 0;   // price in diamonds
        std::string desc;   // text of the question before the payment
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
