#pragma once

#include <cstdint>

// The numbers of the published format.
namespace Nrbf {

enum class Record : uint8_t {
  Header = 0,
  ClassWithId = 1,  // of a class that an earlier object has described
  SystemClassWithoutTypes = 2,
  ClassWithoutTypes = 3,
  SystemClass = 4,
  Class = 5,
  String = 6,
  Array = 7,
  Primitive = 8,
  Reference = 9,
  Null = 10,
  End = 11,
  Library = 12,
  ShortNullRun = 13,
  NullRun = 14,
  PrimitiveArray = 15,
  ObjectArray = 16,
  StringArray = 17,
};

// What a member or an element is declared as.
enum class Declared : uint8_t {
  Primitive,
  String,
  Object,
  SystemClass,
  Class,
  ObjectArray,
  StringArray,
  PrimitiveArray,
};

enum class Primitive : uint8_t {
  Boolean = 1,
  Byte = 2,
  Char = 3,
  Decimal = 5,
  Double = 6,
  Int16 = 7,
  Int32 = 8,
  Int64 = 9,
  SByte = 10,
  Single = 11,
  TimeSpan = 12,
  DateTime = 13,
  UInt16 = 14,
  UInt32 = 15,
  UInt64 = 16,
};

}  // namespace Nrbf
