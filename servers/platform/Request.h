#pragma once

#include <filesystem>
#include <optional>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "Record.h"
#include "Store.h"

namespace platform {

// Named texts of a query or form, in the order sent; names are matched without regard to case.
class Values {
 public:
  void Add(std::string name, std::string value) { values_.emplace_back(std::move(name), std::move(value)); }
  bool Has(std::string_view name) const;
  // The first value of that name; empty when there is none.
  const std::string& operator[](std::string_view name) const;
  std::vector<std::string> All(std::string_view name) const;

 private:
  std::vector<std::pair<std::string, std::string>> values_;
};

// "a=b&c=d". In a query "+" stands for itself, in a form it is a blank, except in the fields whose senders leave it
// bare.
Values ParseQuery(std::string_view query);
Values ParseForm(std::string_view form);

// A file part of an upload, streamed to disk before the endpoint runs and deleted after it unless the store took it.
struct UploadedFile {
  std::string name;
  std::filesystem::path path;
};

struct Request {
  std::string method;
  std::vector<std::string> path;  // the decoded pieces of the address
  Values query;
  Values form;
  std::optional<UploadedFile> file;
  std::string bearer;               // the token of the Authorization header
  std::vector<std::string> values;  // of the route's placeholders, in order
  RecordPtr user;                   // none when nobody is signed in
};

}  // namespace platform
