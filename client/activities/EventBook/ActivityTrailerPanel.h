#pragma once

#include "Dialog.h"
#include "EventBook/ActivityTrailer.h"
#include "Home/MenuButton.h"
#include "NodeUI.h"

// The event book (事件簿), with a tab for each entry.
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

// The page of an entry: rules, rewards, and for some entries a countdown.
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

// The button of the event book. It is hidden while the book is empty.
class ActivityTrailerBtn : public MenuButton {
protected:
    std::optional<bool> getDefaultVisible() const override { return !ActivityTrailer::getList().empty(); }
};
