#pragma once

#include "People.h"

// Who has won the throne. With his reign all begins anew that an emperor may do: appoint, give, name the country.
void crownEmperor(const Lord& lord);
