#pragma once

#include <functional>
#include <string>

#include "NodeView.h"
#include "Rewards/RewardBox.h"
#include "Serialize.h"

// A row of reward boxes: what a box holds, what it needs, and the button that takes it. Features with boxes of their
// own say what they count and how one is taken:
//
//   create<RewardBoxView>({.box = box, .caption = "次数", .take = [](int id) { claim(id); }});
class RewardBoxView : public NodeView {
public:
    struct Args {
        RewardBox box;
        std::string caption = {};            // what the threshold counts
        std::function<void(int)> take = {};  // gets the box's id
    };
    explicit RewardBoxView(Args args);

    virtual void refresh(const RewardBox& box);
    const RewardBox& getBox() const { return m_args.box; }

protected:
    void initData() override;
    void initNode() override;
    void refreshNode() override { refresh(m_args.box); }
    void initTouchEvent() override;
    virtual void onPickUpBtnClick();  // of a box that is open
    virtual bool isOpening() const { return m_args.box.state == RewardBox::State::kOpen; }
    virtual bool isLocked() const { return m_args.box.state == RewardBox::State::kLock; }
    // What the box's threshold counts, and the threshold.
    virtual std::string captionText() const {
        return m_args.caption.empty() ? Serialize::text("NewActivity_box_need") : m_args.caption;
    }
    virtual std::string needText() const { return Serialize::format("NewActivity_box_times", m_args.box.times); }

    Args m_args;

private:
    void refreshItemUI();
    void setItemEnable(bool enable);
};
