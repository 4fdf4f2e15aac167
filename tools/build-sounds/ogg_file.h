#pragma once

#include <string>

#include "synthesiser.h"

/// Writes an Ogg Vorbis file with one channel, or two if `right` is not empty. Quality is -0.1..1.
/// Returns false if the file can't be written.
bool WriteOgg(const std::string& file, const Signal& left, const Signal& right, float quality);
