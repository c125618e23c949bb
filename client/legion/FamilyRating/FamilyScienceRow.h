#pragma once

#include "Family/FamilyBuildManager.h"
#include "Family/FamilyDialog.h"
#include "FamilyRating/FamilyRatingManager.h"
#include "NodeView.h"
#include "Player/GamePlayer.h"

class ScrollView;

// The picture of a science, with a mark while it can be raised.
class FamilyScienceItem : public NodeView {
public:
    FamilyScienceItem() { fileName = "MenuScene/NodeUI/FamilyScienceItem"; }
    void show(const std::string& image, bool canRaise);
    void celebrate();  // it was raised
};

// A science in a list.
class FamilyScienceRow : public NodeView {
public:
    explicit FamilyScienceRow(int id, std::string layout) : m_id(id) { fileName = std::move(layout); }
    int getId() const { return m_id; }
    virtual void refresh(const FamilyModel& family) = 0;
    void celebrate() { m_item->celebrate(); }

protected:
    void initData() override;
    void showItem(const std::string& image, bool canRaise) { m_item->show(image, canRaise); }
    // The button that raises it answers even when it can't.
    void showButton(bool isMaxLevel, bool canRaise);

    const int m_id;

private:
    FamilyScienceItem* m_item = nullptr;
};

// Base of the dialogs that list the sciences of one kind of troops. Sciences are raised many times in a row, so the
// rows stay and change in place.
class FamilyScienceDialog : public FamilyDialog,
                            public FamilyRatingObserver,
                            public FamilyBuildObserver,
                            public PlayerObserver {
public:
    void onEnter() override;

protected:
    virtual std::shared_ptr<FamilyScienceRow> createRow(int id) = 0;
    void showSciences(FamilyScienceTab troops);
    void refresh(const FamilyModel& family) override;

private:
    void onScienceResearch(int id) override { celebrate(id); }
    void onScienceUp(int id) override { celebrate(id); }
    void onGetFamilyBuildInfo() override { onMyFamilyChange(); }
    void onPlayerLevelChanged(int) override { onMyFamilyChange(); }
    void celebrate(int id);

    std::vector<std::shared_ptr<FamilyScienceRow>> m_rows;
};
