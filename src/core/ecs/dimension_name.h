#pragma once
#include "core/serialization/binary.h"

// The worlds of entities. Saved as one byte, so `Test` never is.
ENUM(DimensionName, None = 0,
     Application = 10,  // the application's records
     AppTemp = 20,      // its unsaved controllers
     General = 30,      // game-wide records
     GameTemp = 35,     // the game's unsaved records: time and timers
     Center1 = 40, Center2 = 41, Center3 = 42, Center4 = 43, Center5 = 44, Center6 = 45,  //
     Event1 = 50, Event2 = 51, Test = 1000);

template <>
struct Encoding<DimensionName> {
    static void Write(BinaryWriter& writer, DimensionName name) { writer.WriteByte(int(name)); }
    static void Read(BinaryReader& reader, DimensionName& name) { name = DimensionName(reader.Read<uint8_t>()); }
};
