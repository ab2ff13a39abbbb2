// Precompiled and included before every test.
#pragma once

#include "core/core_prefix.h"

#include <QTest>
