#pragma once

#include "Grades/FamilyRatingManager.h"
#include "Legion/FamilyDialog.h"
#include "LegionBuildings/FamilyBuildManager.h"
#include "NodeView.h"
#include "Player/GamePlayer.h"

// A row with a science and a button that raises the legion's level or the player's own level.
class FamilyScienceRow : public NodeView {
public:
    FamilyScienceRow(int id, std::string layout) : m_id(id) { fileName = std::move(layout); }
    int getId() const { return m_id; }
    virtual void refresh(const FamilyModel& family) = 0;
    void celebrate();  // plays an effect after the level was raised

protected:
    // Shows the picture of the science and the button that raises it. A mark on the picture shows that it can be raised
    // now.
    void showState(const std::string& image, bool isMaxLevel);
    virtual std::string getRefusal() const = 0;  // why the science can't be raised now; empty if it can
    virtual void raise() = 0;

    const int m_id;
};

// Base class of the dialogs that show the sciences of one troop type.
class FamilyScienceDialog : public FamilyDialog,
                            public FamilyRatingObserver,
                            public FamilyBuildObserver,
                            public PlayerObserver {
public:
    void initListener() override;

protected:
    virtual std::shared_ptr<FamilyScienceRow> createRow(int id) = 0;
    void showSciences(FamilyScienceTab troops);
    void refresh(const FamilyModel& family) override;

private:
    void onScienceResearch(int id) override { celebrate(id); }
    void onScienceUp(int id) override { celebrate(id); }
    void onGetFamilyBuildInfo() override { onMyFamilyChange(); }
    void onPlayerAttrChanged(PlayerAttr, int64_t, int64_t) override { onMyFamilyChange(); }
    void celebrate(int id);

    std::vector<std::shared_ptr<FamilyScienceRow>> m_rows;
};
