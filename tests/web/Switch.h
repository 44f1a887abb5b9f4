/*
 * Posts the switches as a form through an HttpSession made for this one request, so the tested
 * client's own session isn't involved.
 */
#pragma once

#include <string>

#include "../support/PlatformProcess.h"
#include "web/HttpSession.h"

// Changes how the stand-in platform behaves, "delay=100".
inline void Switch(const PlatformProcess& platform, const std::string& switches) {
  brindlow::HttpSession(platform.Address(), true)
      .Send({.Method = "POST",
             .Address = "/_stand-in/switches",
             .Body = switches,
             .ContentType = "application/x-www-form-urlencoded"});
}
