// Numbers that are reckoned from the formula texts of the data tables: type, id, and the level that is put in for {0}.
#pragma once
#include "engine/core/client.h"

class FormulaManager {
 public:
  static f32 GetValue(i32 type, i32 id, i32 level);     // 0 without a formula, or when it fails, which is reported
  static i32 GetValueInt(i32 type, i32 id, i32 level);  // rounded down
  static const f32* GetStoredValue(i32 type, i32 id, i32 level);

 private:
  std::map<std::array<i32, 3>, f32> _values;  // of every formula reckoned so far
};

// Operators from weak to strong: , + - * / ^. A minus behind another operator needs brackets: 2*(-3).
// Throws when the text is no formula.
f64 Evaluate(sv expression);
