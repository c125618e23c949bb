#pragma once

#include "Dialog.h"
#include "Smithy/TerrBuildingTieJiangPu.h"

// Hires a master for the smithy (融合师 or 打造师), who then can help once, five times or ten times.
class TerrBlackSmithWorkerPanel : public Dialog, public TerrBlackSmithObserver {
public:
    struct Args {
        bool isEquipMake = false;  // true: the master for inscriptions
        FIELDS(isEquipMake);
    };
    explicit TerrBlackSmithWorkerPanel(Args args) : m_args(args) {
        fileName = "MenuScene/NodeUI/BlackSmithFusingMaster";
    }
    void onHirePolymerization() override { close(); }

protected:
    void initNode() override;

private:
    void buy(const InscriptionCreatorConfig& offer, int price);
    const Args m_args;
};
