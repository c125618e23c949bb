#pragma once

#include "Equip/EquipManager.h"
#include "NodeUI.h"
#include "RewardItem.h"

// What a tab asks of the dialog that it lies in.
class EquipHost {
public:
    virtual int64_t getEquipUid() const = 0;  // of the piece that the player has chosen, 0 for none
    virtual int getEquipHeroId() const = 0;   // who wears it, 0 for nobody

protected:
    ~EquipHost() = default;
};

// One way of growing the piece that the dialog shows. Tabs know their dialog, so it makes them itself.
class EquipTabNode : public NodeUI, public EquipObserver {
public:
    // Shows the piece as it is now, and nothing without one.
    void refresh();
    void onEnter() override;
    const char* getHelpKey() const { return m_helpKey; }

protected:
    EquipTabNode(EquipHost& host, const char* layout, const char* helpKey) : m_host(host), m_helpKey(helpKey) {
        fileName = layout;
    }
    virtual void show(const Equip& equip) = 0;

    const Equip* getEquip() const { return EquipManager::instance().getEquip(m_host.getEquipUid()); }
    bool isShownPiece(int64_t uid) const { return isShown() && uid == m_host.getEquipUid(); }
    // The piece with its strength and level.
    void showCell(const char* name, const Equip& equip, int equipId = 0);
    // A sound, and a flash over each line that has grown.
    void celebrate(const char* effect, size_t rows, float spacing);
    static void tell(const std::string& text);  // as a tip
    // Opens what the whole equipment of the wearer gives.
    void openMaster(EquipMasterType type, const char* unwornKey);

    EquipHost& m_host;

private:
    const char* m_helpKey;
};
