#pragma once
// For announcements over a battle, which leave the lamp free.

// Whether the lamp, with its health and its plinth, is seen between these heights of the screen, in units from the top.
bool IsLampBetween(float top, float bottom);
