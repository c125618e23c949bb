#pragma once

#include "Fields.h"
#include "NodeView.h"
#include "WarMap/WarMap.h"

// A formation beside the map: who leads it, how many soldiers are left, where it is. A tap on it opens the editor, one
// on the hero leads to its place on the map.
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
    // --- what a war shows in its own way
    virtual void refreshState(const LegionTroop& troop);
    virtual void openEditor() const;
    virtual void onNowhere(const LegionTroop&) const;  // a tap on a troop that isn't on the map

    const LegionBianDui* getModel() const;
    const Args& getArgs() const { return m_args; }

private:
    void focusTroop() const;
    Args m_args;
};
