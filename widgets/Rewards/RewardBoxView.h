#pragma once

#include <functional>
#include <string>

#include "NodeView.h"
#include "Rewards/RewardBox.h"
#include "Serialize.h"

// A row in a list of reward boxes: content, required progress, and the button that takes the content. `caption` is the
// name of the progress, and `take` is called by the button:
//
//   create<RewardBoxView>({.box = box, .caption = "次数", .take = [](int id) { claim(id); }});
class RewardBoxView : public NodeView {
public:
    struct Args {
        RewardBox box;
        std::string caption = {};            // the name of the required progress
        std::function<void(int)> take = {};  // called with the id of the box
    };
    explicit RewardBoxView(Args args);

    virtual void refresh(const RewardBox& box);
    const RewardBox& getBox() const { return m_args.box; }

protected:
    void initNode() override;
    void refreshNode() override { refresh(m_args.box); }
    virtual void onPickUpBtnClick();  // called by the button if the content can be taken
    virtual bool isOpening() const { return m_args.box.state == RewardBox::State::kOpen; }
    virtual bool isLocked() const { return m_args.box.state == RewardBox::State::kLock; }
    // Return the name of the required progress, and its value.
    virtual std::string captionText() const {
        return m_args.caption.empty() ? Serialize::text("NewActivity_box_need") : m_args.caption;
    }
    virtual std::string needText() const { return Serialize::format("NewActivity_box_times", m_args.box.times); }

    Args m_args;

private:
    void refreshItemUI();
    void setItemEnable(bool enable);
};
