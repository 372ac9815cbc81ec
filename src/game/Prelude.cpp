#include "game/Prelude.h"
