#pragma once

#include <functional>

#include "Mail/MailManager.h"
#include "NodeView.h"

// When something was sent: "今天 21:30", "昨天 20:05", "12-20".
std::string getSentTime(int64_t time);

// A letter in the list: sealed or open, with a chest when it brings something.
class MailItemView : public NodeView {
public:
    struct Info {
        Mail mail;
        bool isChosen = false;
    };
    explicit MailItemView(std::function<void(int64_t id)> choose);
    void setModel(const Info& info);

protected:
    void initData() override;

private:
    std::function<void(int64_t)> m_choose;
    int64_t m_id = 0;
};
