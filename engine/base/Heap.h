#pragma once

// Lets large pictures leave the memory when they are freed, but not what each frame takes and gives back: the heap
// would grow and shrink all the time, which can take longer than to draw.
void prepareHeap();
