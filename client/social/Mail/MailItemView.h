#pragma once

#include <functional>

#include "Mail/MailManager.h"
#include "NodeView.h"

// Returns the time of a mail as the list shows it: "今天 21:30", "昨天 20:05", "12-20".
std::string getSentTime(int64_t time);

// A mail in the list. Its picture shows whether the mail has been read. If the mail came with items, a chest shows
// whether the player has taken them.
class MailItemView : public NodeView {
public:
    struct Info {
        Mail mail;
        bool isChosen = false;
    };
    explicit MailItemView(std::function<void(int64_t id)> choose);
    void setModel(const Info& info);

protected:
    void initNode() override;

private:
    std::function<void(int64_t)> m_choose;
    int64_t m_id = 0;
};
