#include "engine/Common.h"
