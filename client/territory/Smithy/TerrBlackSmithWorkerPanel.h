#pragma once

#include "Dialog.h"
#include "Smithy/TerrBuildingTieJiangPu.h"

// A master of one of the smithy's crafts is hired: he will help once, five or ten times.
class TerrBlackSmithWorkerPanel : public Dialog, public TerrBlackSmithObserver {
public:
    struct Args {
        bool isEquipMake = false;  // one for inscriptions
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
