// Precompiled and included before every test.
#pragma once

#include "prefix.h"

#include <QTest>
