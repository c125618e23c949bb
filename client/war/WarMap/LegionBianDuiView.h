#pragma once

#include "Fields.h"
#include "NodeView.h"
#include "WarMap/WarMap.h"

// A row in the list of formations beside the map: leader, soldiers and state. A tap on the row opens the formation
// editor. A tap on the hero moves the map to the formation.
class LegionBianDuiView : public NodeView, public WarMapObserver {
public:
    struct Args {
        GameMapType map = GameMapType::kLegionMap;
        int biandui = 0;
        FIELDS(map, biandui);
    };
    explicit LegionBianDuiView(Args args);
    void onEnter() override;
    void onUpdateTroop(int64_t) override { refreshNode(); }
    void onDeleteTroop(int64_t) override { refreshNode(); }
    void onUpdateBianDuiTroop(int) override { refreshNode(); }

protected:
    void initNode() override;
    void refreshNode() override;
    // --- functions that differ between the wars
    virtual void refreshState(const LegionTroop& troop);
    virtual void openEditor() const;
    virtual void onNowhere(const LegionTroop&) const;  // called for a tap on a hero whose formation isn't on the map

    const LegionBianDui* getModel() const;
    const Args& getArgs() const { return m_args; }

private:
    void focusTroop() const;
    Args m_args;
};
