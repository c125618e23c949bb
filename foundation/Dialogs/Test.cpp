#include "Dialogs/Test.h"

REGISTER_DIALOG(Test, "Dialogs.Test");
