/*
 * Offers whole numbers as text with commas between the thousands.
 */
#pragma once
#include <cstdint>
#include <string>

std::string grouped(std::int64_t number); // 128,400
