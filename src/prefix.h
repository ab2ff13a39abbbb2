// Precompiled and included before every source file: the language of the house. Nothing of our own stands here.
#pragma once

#include <algorithm>
#include <array>
#include <chrono>
#include <cmath>
#include <functional>
#include <map>
#include <memory>
#include <optional>
#include <ranges>
#include <set>
#include <stdexcept>
#include <string>
#include <unordered_map>
#include <utility>
#include <vector>

#include <QtCore>
#include <QtSql>
#include <QtWidgets>

using namespace Qt::StringLiterals;
