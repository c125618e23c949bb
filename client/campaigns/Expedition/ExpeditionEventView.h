#pragma once

#include "Expedition/ExpeditionChapter.h"
#include "NodeView.h"

// An event on the map; a tap opens its dialog.
class ExpeditionEventView : public NodeView {
public:
    ExpeditionEventView(const ExpeditionEvent& event, bool isNew);

protected:
    void initNode() override;

private:
    void open() const;
    const ExpeditionEventId m_id;
    const ExpEventTarget m_type;
    const std::string m_image;
    const bool m_isNew;
};
