#pragma once

#include "Dialog.h"

// True if no dialog is open above the dialog or scene that contains this view.
inline bool isOnTop(Node& view) {
    const DialogOwner* top = g_scene;
    while (const Dialog* dialog = top->getTopDialog()) top = dialog;
    return top == &dialogOwnerOf(view);
}
