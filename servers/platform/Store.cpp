/*
 * Keeps the records of each kind in memory, merged from the data folder and the changes in the
 * state folder. Loading reads the data first and lays the changes over it. Put and Remove build
 * new lists, write the file of changes and only then swap the lists in, so a failed write leaves
 * memory as it was. Records are shared and constant, so what a reader was given stays valid after
 * a change. One mutex guards the tables, and a lock file keeps a second platform off the state
 * folder.
 */
#include "Store.h"

#include <fcntl.h>
#include <spdlog/spdlog.h>
#include <sys/file.h>
#include <sys/stat.h>
#include <unistd.h>
#include <nlohmann/json.hpp>

#include <fstream>

#include "Package.h"
#include "Text.h"

namespace platform {
namespace {

namespace fs = std::filesystem;
using Json = nlohmann::json;

struct KindInfo {
  const char* file;
  bool hasIds = true;
  bool needsFile = false;  // without its file a record is left out
};

// Indexed by the value of Kind, so the order must be that of the enumeration. The assertion below
// notices a wrong count, but not two lines that changed places.
constexpr KindInfo kKinds[] = {
    {"models.json", true, true},
    {"experiences.json", true, true},
    {"outputs.json", true, true},
    {"guides.json", true, true},
    {"panoramas.json", true, true},
    {"files.json", true, true},
    {"folders.json"},
    {"templates.json", true, true},
    {"templateInstances.json"},
    {"comments.json"},
    {"sessions.json"},
    {"anchors.json", true, true},
    {"users.json"},
    {"preferences.json", false},
    {"software.json", false},
    {"oidcProviders.json", false},
    {"settings.json", false},
};
static_assert(std::size(kKinds) == static_cast<size_t>(Kind::kCount));

constexpr const char* kDeleted = "Deleted";
constexpr const char* kUploads = "uploads";
constexpr const char* kPackages = "packages";

const KindInfo& InfoOf(Kind kind) {
  return kKinds[static_cast<size_t>(kind)];
}

// Declared ahead because ReadRecords and ReadRecord call each other for nested lists.
Record ReadRecord(const Json& object);

std::vector<Record> ReadRecords(const Json& array) {
  std::vector<Record> records;
  for (const Json& item : array) records.push_back(ReadRecord(item));
  return records;
}

Record ReadRecord(const Json& object) {
  if (!object.is_object()) throw std::runtime_error("every entry must be an object in braces");
  Record record;
  for (const auto& [name, value] : object.items()) {
    if (value.is_string()) {
      const auto& text = value.get_ref<const std::string&>();
      // GUIDs are brought to lower case here, so that ids can later be compared as plain text.
      // Other strings stay as they are.
      const std::string id = Guid(text);
      record.Set(name, id.empty() ? text : id);
    } else if (value.is_array()) {
      record.lists[name] = ReadRecords(value);
    } else if (value.is_object()) {
      // A single object is kept as a list of one, and WriteRecord writes it back as such.
      record.lists[name] = {ReadRecord(value)};
    } else if (!value.is_null()) {
      // Numbers and booleans become their JSON text, 12 for example "12". A null is dropped as if
      // the field were absent.
      record.Set(name, value.dump());
    }
  }
  return record;
}

Json WriteRecord(const Record& record) {
  Json object = Json::object();
  for (const auto& [name, value] : record.values) object[name] = value;
  for (const auto& [name, records] : record.lists) {
    Json& array = object[name] = Json::array();
    for (const Record& item : records) array.push_back(WriteRecord(item));
  }
  return object;
}

// A missing file means no records, as for a kind that has not been changed yet. Any error is
// thrown again with the path in front, so that the person who edits the data knows where to look.
std::vector<Record> ReadFile(const fs::path& path) {
  if (!fs::exists(path)) return {};
  try {
    std::ifstream file(path);
    const Json content = Json::parse(file, nullptr, true, /*ignore_comments=*/true);
    if (!content.is_array()) throw std::runtime_error("the file must be a list in square brackets");
    return ReadRecords(content);
  } catch (const std::exception& error) {
    throw std::runtime_error(fmt::format("{} can't be read: {}", path.string(), error.what()));
  }
}

// The old file stays whole until the new one is on disk.
void WriteFile(const fs::path& path, const Records& records) {
  Json array = Json::array();
  for (const RecordPtr& record : records) array.push_back(WriteRecord(*record));
  const fs::path next = path.string() + ".new";
  std::ofstream file(next, std::ios::trunc);
  // Bytes that are not UTF-8 are replaced, since dump would otherwise throw and the record could
  // not be saved.
  file << array.dump(2, ' ', false, Json::error_handler_t::replace) << '\n';
  // Closing writes out what is still buffered, so the check that follows also notices a disk that
  // became full at the end.
  file.close();
  if (!file) throw std::runtime_error(fmt::format("{} can't be written.", next.string()));
  fs::rename(next, path);
}

// The predicate holds only a view, so the text of the id must outlive it.
auto HasId(std::string_view id) {
  return [id](const RecordPtr& record) { return (*record)["Id"] == id; };
}

void PutInto(Records& records, const RecordPtr& record) {
  const auto found = std::ranges::find_if(records, HasId((*record)["Id"]));
  if (found == records.end()) {
    records.push_back(record);
  } else {
    *found = record;
  }
}

}  // namespace

Store::Store(Folders folders) : folders_(std::move(folders)) {
  if (!fs::is_directory(folders_.data)) {
    throw std::runtime_error(fmt::format("The data folder {} doesn't exist.", folders_.data.string()));
  }
  fs::create_directories(folders_.state / kUploads);
  fs::create_directories(folders_.state / kPackages);
  // Compares the folders themselves rather than their spelling, so a symbolic link to the data
  // folder is noticed too. Both must exist by now.
  if (fs::equivalent(folders_.data, folders_.state)) {
    throw std::runtime_error("The state folder must not be the data folder, which stays as it is.");
  }
  // The lock lasts as long as the descriptor is open, so the system frees it even after a crash
  // and a leftover file does no harm. It is closed in started programs, which would otherwise go
  // on holding it. It must be taken before the lines below delete and write in the state folder.
  lock_ = open((folders_.state / "lock").c_str(), O_CREAT | O_RDWR | O_CLOEXEC, 0600);
  if (lock_ < 0 || flock(lock_, LOCK_EX | LOCK_NB) != 0) {
    throw std::runtime_error(fmt::format("Another platform is running on {}.", folders_.state.string()));
  }
  // These are uploads that never reached TakeFile, which gives a file its lasting name without the
  // ending.
  for (const auto& entry : fs::directory_iterator(folders_.state / kUploads)) {
    if (entry.path().extension() == ".part") fs::remove(entry.path());
  }
  for (size_t kind = 0; kind < tables_.size(); ++kind) Load(static_cast<Kind>(kind));
}

Store::~Store() {
  close(lock_);
}

// `places` maps an id to its index in `table.all`. A deleted or incomplete record leaves a null
// there, so that the indices stay right until all nulls are erased at the end.
void Store::Load(Kind kind) {
  const KindInfo& info = InfoOf(kind);
  Table& table = tables_[static_cast<size_t>(kind)];
  std::unordered_map<std::string, size_t> places;
  for (const bool isChange : {false, true}) {
    const fs::path file = (isChange ? folders_.state : folders_.data) / info.file;
    for (Record& record : ReadFile(file)) {
      // Without ids the running number serves as key, so each entry is new and those of the state
      // folder are added after those of the data.
      const std::string id = info.hasIds ? record["Id"] : std::to_string(table.all.size());
      if (info.hasIds && Guid(id).empty()) {
        throw std::runtime_error(fmt::format("{}: the entry \"{}\" needs an \"Id\" of its own, a GUID such as {}",
                                             file.string(), record["Name"], NewGuid()));
      }
      const auto [place, isNew] = places.emplace(id, table.all.size());
      // In the data a repeated id is a mistake; in the state folder it is how a change replaces a
      // record.
      if (!isNew && !isChange) {
        throw std::runtime_error(fmt::format("{}: two entries have the \"Id\" {}", file.string(), id));
      }
      if (isNew) table.all.emplace_back();
      RecordPtr& kept = table.all[place->second];
      // Copied before Complete adds to the record, so the next save writes the change as it was
      // read. Deletion marks are kept here too, and so are changes whose file is missing at
      // present.
      if (isChange) table.changed.push_back(std::make_shared<const Record>(record));
      if (!isChange) table.idsOfData.insert(id);
      if (!record[kDeleted].empty()) {
        kept = nullptr;
      } else if (Complete(kind, record)) {
        kept = std::make_shared<const Record>(std::move(record));
      }
    }
  }
  std::erase(table.all, nullptr);
}

bool Store::Complete(Kind kind, Record& record) const {
  const fs::path folder = FindPath(record["Path"]);
  if (fs::is_directory(folder)) {
    const std::string package = fmt::format("{}/{}.zip", kPackages, record["Id"]);
    PackFolder(folder, folders_.state / package);
    // From here on the record names the package, relative to the state folder, and FileOf below
    // finds that instead of the folder.
    record.Set("Path", package);
  }
  const fs::path file = FileOf(record);
  if (file.empty()) {
    if (!InfoOf(kind).needsFile) return true;
    spdlog::warn("{}: \"{}\" is left out, its file \"{}\" is missing.", InfoOf(kind).file, record["Name"],
                 record["Path"]);
    return false;
  }
  // The size is always taken from the file, whereas a date that the record already has is kept.
  record.Set("FileSize", std::to_string(fs::file_size(file)));
  if (record["ModifiedDate"].empty()) {
    struct stat status {};
    stat(file.c_str(), &status);
    record.Set("ModifiedDate", DateText(status.st_mtime));
  }
  return true;
}

// Copies the list of pointers, not the records, so the caller can go through it without the lock
// while changes go on.
Records Store::All(Kind kind) const {
  const std::lock_guard guard(mutex_);
  return tables_[static_cast<size_t>(kind)].all;
}

RecordPtr Store::Find(Kind kind, std::string_view field, std::string_view value) const {
  const std::lock_guard guard(mutex_);
  const Records& all = tables_[static_cast<size_t>(kind)].all;
  const auto found = std::ranges::find_if(all, [&](const RecordPtr& record) { return (*record)[field] == value; });
  return found == all.end() ? nullptr : *found;
}

void Store::Put(Kind kind, Record record) {
  const std::lock_guard guard(mutex_);
  const Table& table = tables_[static_cast<size_t>(kind)];
  const auto shared = std::make_shared<const Record>(std::move(record));
  const auto old = std::ranges::find_if(table.all, HasId((*shared)["Id"]));
  // Holds on to the old record, which Save takes out of the table, because its path is needed
  // afterwards.
  const RecordPtr replaced = old == table.all.end() ? nullptr : *old;
  Records changed = table.changed;
  Records all = table.all;
  // If the id was deleted earlier, its deletion mark is what gets replaced here, and the record is
  // back after a restart as well.
  PutInto(changed, shared);
  PutInto(all, shared);
  Save(kind, std::move(changed), std::move(all));
  // Comes last: if saving throws, the old record is still in force and needs its file.
  if (replaced) DropUpload(*replaced, shared.get());
}

void Store::Remove(Kind kind, std::string_view id) {
  const std::lock_guard guard(mutex_);
  const Table& table = tables_[static_cast<size_t>(kind)];
  const auto old = std::ranges::find_if(table.all, HasId(id));
  if (old == table.all.end()) return;
  const RecordPtr removed = *old;
  Records changed = table.changed;
  Records all = table.all;
  std::erase_if(changed, HasId(id));
  std::erase_if(all, HasId(id));
  // The data folder's file is never changed, so only a mark keeps such a record from returning at
  // the next start. For a record that was only uploaded, leaving it out of the changes is enough.
  if (table.idsOfData.contains(std::string(id))) {
    Record mark;
    mark.Set("Id", std::string(id));
    mark.Set(kDeleted, "true");
    changed.push_back(std::make_shared<const Record>(std::move(mark)));
  }
  Save(kind, std::move(changed), std::move(all));
  DropUpload(*removed, nullptr);
}

// Needs the mutex held. The file comes first because writing can throw. The version grows once the
// lists are in place, so whoever sees the new number also gets the new lists.
void Store::Save(Kind kind, Records changed, Records all) {
  WriteFile(folders_.state / InfoOf(kind).file, changed);
  Table& table = tables_[static_cast<size_t>(kind)];
  table.changed = std::move(changed);
  table.all = std::move(all);
  ++version_;
}

void Store::DropUpload(const Record& old, const Record* replacement) const {
  const std::string& path = old["Path"];
  // Only uploads are deleted, never packages or files that came with the data, and not when the
  // new record still names the same one.
  if (!path.starts_with(kUploads) || (replacement != nullptr && (*replacement)["Path"] == path)) return;
  std::error_code ignored;
  fs::remove(folders_.state / path, ignored);
}

fs::path Store::FindPath(const std::string& path) const {
  const fs::path relative = fs::path(path).lexically_normal();
  // The path is normalised first, so "a/../../b" becomes "../b" and is refused, while "a/../b" is
  // taken as "b". The test for an empty path must come before the first element is read.
  if (path.empty() || relative.is_absolute() || *relative.begin() == "..") return {};
  // The first place that has the path wins: the state folder, then the further folders in their
  // order, then the data folder.
  std::vector<fs::path> roots{folders_.state};
  roots.insert(roots.end(), folders_.files.begin(), folders_.files.end());
  roots.push_back(folders_.data);
  for (const fs::path& root : roots) {
    std::error_code ignored;
    if (fs::exists(root / relative, ignored)) return root / relative;
  }
  return {};
}

fs::path Store::Locate(const std::string& path) const {
  const fs::path found = FindPath(path);
  return fs::is_regular_file(found) ? found : fs::path();
}

void Store::TakeFile(Record& record, const fs::path& uploaded) {
  const std::string path = fmt::format("{}/{}", kUploads, NewGuid());
  record.Set("FileSize", std::to_string(fs::file_size(uploaded)));
  // A rename works only within one file system, which a path from NewUploadPath ensures. The
  // record gets its path only after the move has succeeded.
  fs::rename(uploaded, folders_.state / path);
  record.Set("Path", path);
}

fs::path Store::NewUploadPath() const {
  return folders_.state / kUploads / (NewGuid() + ".part");
}

}  // namespace platform
