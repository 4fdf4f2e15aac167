#include "player/progress/progress_counter.h"

REGISTER_COMPONENT(ProgressCounter)

void ProgressCounter::Init() {}
void ProgressCounter::Add(Countables, int) {}
int ProgressCounter::GetCountFor(Countables) const { return 0; }
