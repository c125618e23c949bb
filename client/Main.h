#pragma once

// The application calls startClient() at its start and after each restart, and stopClient() before a restart and at its
// end. startClient() reads the settings and creates the managers. It returns false if this failed; the error has been
// reported then.
bool startClient();
void stopClient();
