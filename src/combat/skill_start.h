// Where the effect of a skill begins, and what it aims at.
#pragma once
#include "engine/core/math.h"

struct WorldUnit;

Vec3 GetStartingSkillPosition(u16 skill, WorldUnit* source, WorldUnit* target, Vec3& aim);  // changes the aim of many skills
