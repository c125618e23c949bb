#pragma once

#include "Grades/FamilyRatingManager.h"
#include "Legion/FamilyDialog.h"
#include "LegionBuildings/FamilyBuildManager.h"
#include "NodeView.h"
#include "Player/GamePlayer.h"

// A science in a list.
class FamilyScienceRow : public NodeView {
public:
    FamilyScienceRow(int id, std::string layout) : m_id(id) { fileName = std::move(layout); }
    int getId() const { return m_id; }
    virtual void refresh(const FamilyModel& family) = 0;
    void celebrate();  // it was raised

protected:
    // Its picture, marked while it can be raised, and the button for that.
    void showState(const std::string& image, bool isMaxLevel);
    virtual std::string getRefusal() const = 0;  // it can't be raised now
    virtual void raise() = 0;

    const int m_id;
};

// Base of the dialogs that list the sciences of one kind of troops. Sciences are raised many times in a row, so the
// rows stay and change in place.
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
