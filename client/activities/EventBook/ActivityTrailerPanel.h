#pragma once

#include "Dialog.h"
#include "EventBook/ActivityTrailer.h"
#include "Home/MenuButton.h"
#include "NodeUI.h"

inline constexpr Event<> activity_trailer_state_changed{"activity_trailer_state_changed"};  // a page was looked at

// The event book, with a tab for each entry.
class ActivityTrailerPanel : public Dialog {
public:
    ActivityTrailerPanel();

protected:
    void initNode() override;
    std::shared_ptr<Node> createTabNode(const std::string& position) override;

private:
    bool select(const std::string& position);
    const std::vector<ActivityTrailer> m_entries;
};

// What an entry says, and for wars how long it is until then.
class ActivityTrailerBaseNode : public NodeUI {
public:
    explicit ActivityTrailerBaseNode(const ActivityTrailer& entry);

protected:
    void initNode() override;
    void initListener() override;

private:
    void refreshTime();
    const ActivityTrailer m_entry;
};

// It is there while the book holds something.
class ActivityTrailerBtn : public MenuButton {
protected:
    std::optional<bool> getDefaultVisible() const override { return !ActivityTrailer::getList().empty(); }
};
