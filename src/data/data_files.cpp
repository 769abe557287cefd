#include "data/data_files.h"

#include "engine/core/log.h"

DataFiles::DataFiles()
    : read([](sv, sv) { return std::string(); }),
      damaged([](sv bundle, sv asset) { reportFault(str(asset, " of bundle ", bundle)); }) {}
