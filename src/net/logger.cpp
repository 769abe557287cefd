#include "net/logger.h"

#include <cxxabi.h>

#include "engine/core/log.h"
#include "net/packet.h"

static std::string currentException() {
  std::unique_ptr<char, decltype(&std::free)> type(nullptr, std::free);
  if (auto* info = abi::__cxa_current_exception_type()) type.reset(abi::__cxa_demangle(info->name(), nullptr, nullptr, nullptr));
  std::string text = type ? type.get() : "exception";
  try {
    throw;
  } catch (const std::exception& e) { text += str(": ", e.what()); } catch (...) {
  }
  return text;
}

void Logger::LogException(sv where, bool sendPacket, sv data) {
  reportFault(where);
  if (sendPacket) SendException(where, data);
}
void Logger::SendException(sv where, sv data) {
  OutPacket(PacketCodeCSS::EXCEPTION).AddString(str(currentException(), "\nat ", where)).AddString(data).SendCSS();
}
