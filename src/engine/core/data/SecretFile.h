#pragma once

#include "data/RecordStyle.h"

// How to read a file that may hold passwords, so that no value of it gets into messages, and with
// them into logs:
//
//     readRecord<Settings>(text, "settings.json", {.context = &secretFile});
struct SecretFile : ReadContext {};
inline const SecretFile secretFile;
