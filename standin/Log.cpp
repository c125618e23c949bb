#include <iostream>

#include "LogError.h"

// What the code that client and server share has to report.
void logErrorParts(const std::vector<std::string>& parts) {
    for (const std::string& part : parts) std::cerr << part << ' ';
    std::cerr << std::endl;
}
