#pragma once

#include <atomic>
#include <filesystem>
#include <memory>
#include <mutex>
#include <set>
#include <string>
#include <string_view>
#include <vector>

#include "Record.h"

namespace platform {

enum class Kind {
  kModels,
  kExperiences,
  kOutputs,
  kGuides,
  kPanoramas,
  kFiles,
  kFolders,
  kTemplates,
  kTemplateInstances,
  kComments,
  kSessions,
  kAnchors,
  kUsers,
  kPreferences,
  kSoftware,
  kOidcProviders,
  kSettings,
  kCount
};

struct Folders {
  std::filesystem::path data;                // never written to
  std::filesystem::path state;               // all that changed since, in the same form; made when missing
  std::vector<std::filesystem::path> files;  // further places of the files that the data names
};

// The platform's data: one JSON file of records for each kind in the data folder, and what was uploaded, changed and
// deleted since in files of the same names in the state folder. Safe to use from any thread.
class Store {
 public:
  // Throws a message for the person who edits the data when a file can't be read.
  explicit Store(Folders folders);
  ~Store();

  // The records as they are now.
  Records All(Kind kind) const;
  // None when there is no such record.
  RecordPtr Find(Kind kind, std::string_view id) const { return Find(kind, "Id", id); }
  RecordPtr Find(Kind kind, std::string_view field, std::string_view value) const;

  // Adds the record, or replaces the one with its id, and is on disk when it returns. A file that the replaced record
  // had uploaded and the new one no longer names is deleted.
  void Put(Kind kind, Record record);
  void Remove(Kind kind, std::string_view id);

  // Empty when the record names no file or the file isn't there.
  std::filesystem::path FileOf(const Record& record) const { return Locate(record["Path"]); }
  std::filesystem::path Locate(const std::string& path) const;
  // Makes an uploaded file the record's own.
  void TakeFile(Record& record, const std::filesystem::path& uploaded);
  std::filesystem::path NewUploadPath() const;

  // Grows with every change.
  uint64_t Version() const { return version_; }

 private:
  struct Table {
    Records all;
    Records changed;                  // what the state folder's file holds
    std::set<std::string> idsOfData;  // in the data folder's file: deleting one must be remembered
  };

  void Load(Kind kind);
  std::filesystem::path FindPath(const std::string& path) const;  // of a file or folder
  // Packs the folder that a record may name in place of a package.
  // False, with a logged line, for a record whose file is missing.
  bool Complete(Kind kind, Record& record) const;
  void Save(Kind kind, Records changed, Records all);
  void DropUpload(const Record& old, const Record* replacement) const;

  Folders folders_;
  int lock_ = -1;
  mutable std::mutex mutex_;
  std::vector<Table> tables_{static_cast<size_t>(Kind::kCount)};
  std::atomic<uint64_t> version_ = 0;
};

}  // namespace platform
