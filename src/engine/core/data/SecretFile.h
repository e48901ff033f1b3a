#pragma once

#include "data/RecordStyle.h"

// For reading a file that may hold passwords: no value of it gets into messages, and with them into logs.
//
//     readRecord<Settings>(text, "settings.json", {.context = &secretFile});
struct SecretFile : ReadContext {};
inline const SecretFile secretFile;
