#pragma once

#include "Dialog.h"

// No dialog lies above the one around this view.
inline bool isOnTop(Node& view) {
    const DialogOwner* top = g_scene;
    while (const Dialog* dialog = top->getTopDialog()) top = dialog;
    return top == &dialogOwnerOf(view);
}
