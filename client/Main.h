#pragma once

// Builds the client and shows its first scene; and takes it all down again. The application calls them at its
// start, at its end and around a restart.
void startClient();
void stopClient();
