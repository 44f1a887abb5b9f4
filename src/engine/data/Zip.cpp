/*
 * Reads, unpacks and builds zip archives with libzip, whose errors come out as DataError. A
 * ZipReader opens a file or a block of memory and lists its entries once; Read and Extract then
 * get the contents through Archive::Unpack, which counts the bytes against a limit. Extract fills
 * a work folder beside the target and moves the files over at the end. For writing, Add deflates
 * an entry right away, and Finish lets libzip lay the packed bytes out as an archive in memory. An
 * entry's position in the reader's list is also its index in libzip, so that list must keep its
 * order.
 */
#include "engine/data/Zip.h"

#include <cerrno>
#include <ctime>
#include <deque>
#include <fstream>

#include <unistd.h>
#include <zip.h>

#include "engine/data/DataError.h"

namespace engine {
namespace {

namespace fs = std::filesystem;

constexpr size_t kChunk = 256 << 10;

std::string Reason(zip_error_t& error) {
  // Copied before zip_error_fini, which frees the text.
  std::string reason = zip_error_strerror(&error);
  zip_error_fini(&error);
  return reason;
}

std::string Reason(int code) {
  zip_error_t error;
  zip_error_init_with_code(&error, code);
  return Reason(error);
}

// Where an entry goes below the folder; nothing when it would leave it. Some writers part folders by "\".
fs::path SafePath(std::string name) {
  std::ranges::replace(name, '\\', '/');
  // Resolves ".." on the text alone: "a/../b" becomes "b" and passes, "a/../../b" becomes "../b"
  // and is refused.
  const fs::path path = fs::path(name).lexically_normal();
  const bool hasDrive = name.size() > 1 && name[1] == ':';
  if (path.is_absolute() || hasDrive || path.empty() || *path.begin() == ".." || name.find('\0') != name.npos)
    return {};
  return path;
}

// A folder that vanishes unless it is renamed into its place.
class WorkFolder {
 public:
  explicit WorkFolder(const fs::path& target) {
    fs::create_directories(fs::absolute(target).parent_path());
    // The added "" makes "out" and "out/" both give "out.XXXXXX". Being a sibling of the target,
    // the work folder is normally on the same file system, which rename needs. mkdtemp writes the
    // final name into the string.
    std::string name = fs::absolute(target / "").parent_path().string() + ".XXXXXX";
    if (!mkdtemp(name.data())) throw DataError(fmt::format("{}: cannot be made: {}", name, std::strerror(errno)));
    path_ = name;
  }
  ~WorkFolder() {
    // A destructor must not throw, least of all while another exception is on its way, so a failed
    // removal is passed over.
    std::error_code ignored;
    fs::remove_all(path_, ignored);
  }
  const fs::path& Path() const { return path_; }

  void MoveInto(const fs::path& target) const {
    fs::create_directories(target);
    // The iterator gives a folder before what is in it, so the place for a file exists when its
    // turn comes.
    for (const auto& entry : fs::recursive_directory_iterator(path_)) {
      const fs::path place = target / entry.path().lexically_relative(path_);
      if (!entry.is_directory()) {
        // Replaces a file of that name; others that were in the target stay.
        fs::rename(entry.path(), place);
      } else if (fs::is_symlink(place)) {
        // A link standing where the archive has a folder would carry the files to wherever it
        // points.
        throw DataError(place.string() + ": leads out of the folder");
      } else {
        fs::create_directories(place);
      }
    }
  }

 private:
  fs::path path_;
};

// Gives libzip an entry that is packed already.
class PackedSource {
 public:
  // Keeps a reference, and libzip keeps a pointer to this object, so both must stay in place until
  // the archive is closed.
  explicit PackedSource(const PackedBytes& packed) : packed_(packed) {}
  zip_source_t* Open(zip_t* zip) { return zip_source_function(zip, Answer, this); }

 private:
  static zip_int64_t Answer(void* self, void* data, zip_uint64_t length, zip_source_cmd_t command) {
    PackedSource& source = *static_cast<PackedSource*>(self);
    switch (command) {
      case ZIP_SOURCE_OPEN:
        // Each opening starts from the beginning, so the entry can be read more than once.
        source.position_ = 0;
        return 0;
      case ZIP_SOURCE_READ:
        return source.Read(data, length);
      case ZIP_SOURCE_STAT:
        return source.Describe(*static_cast<zip_stat_t*>(data));
      case ZIP_SOURCE_SUPPORTS:
        return zip_source_make_command_bitmap(ZIP_SOURCE_OPEN, ZIP_SOURCE_READ, ZIP_SOURCE_CLOSE, ZIP_SOURCE_STAT,
                                              ZIP_SOURCE_ERROR, ZIP_SOURCE_FREE, -1);
      default:
        return 0;  // there is nothing to close or free, and nothing fails
    }
  }

  zip_int64_t Read(void* data, uint64_t length) {
    // At the end this comes to 0, which tells libzip that there is no more.
    const size_t count = std::min<uint64_t>(length, packed_.content.size() - position_);
    std::memcpy(data, packed_.content.data() + position_, count);
    position_ += count;
    return static_cast<zip_int64_t>(count);
  }

  zip_int64_t Describe(zip_stat_t& status) const {
    zip_stat_init(&status);
    // Naming the method together with the packed size and the checksum tells libzip that the
    // content is deflated already, so it takes the bytes as they are.
    status.valid = ZIP_STAT_SIZE | ZIP_STAT_COMP_SIZE | ZIP_STAT_COMP_METHOD | ZIP_STAT_CRC;
    status.size = packed_.size;
    status.comp_size = packed_.content.size();
    status.comp_method = ZIP_CM_DEFLATE;
    status.crc = packed_.checksum;
    // For this command libzip expects the size of the structure as the answer.
    return sizeof status;
  }

  const PackedBytes& packed_;
  size_t position_ = 0;
};

}  // namespace

struct ZipReader::Archive {
  std::string name;  // for messages
  Bytes content;     // of one in memory
  zip_t* zip = nullptr;

  ~Archive() {
    // Runs before the members are destroyed, so libzip lets go of `content` while it still exists.
    // Discarding closes the archive without writing.
    if (zip) zip_discard(zip);
  }

  [[noreturn]] void Fail(std::string_view what) const { throw DataError(fmt::format("{}: {}", name, what)); }

  // Gives the entry's content piece by piece. The size in the archive may lie, so the bytes are counted.
  template <class Take>
  void Unpack(uint64_t index, const std::string& entry, uint64_t mostBytes, Take&& take) const {
    // Closes the entry on every way out, also when Fail or `take` throws.
    const std::unique_ptr<zip_file_t, int (*)(zip_file_t*)> file(zip_fopen_index(zip, index, 0), zip_fclose);
    if (!file) Fail(fmt::format("\"{}\" cannot be read: {}", entry, zip_strerror(zip)));
    std::vector<char> buffer(kChunk);
    uint64_t total = 0;
    for (;;) {
      const zip_int64_t got = zip_fread(file.get(), buffer.data(), buffer.size());
      if (got < 0) Fail(fmt::format("\"{}\" is damaged: {}", entry, zip_file_strerror(file.get())));
      if (got == 0) return;
      total += static_cast<uint64_t>(got);
      // Checked before the piece is handed on, so `take` gets no more than the limit in total.
      // With a limit of 300000, a first piece of 262144 passes, and a second of that size fails.
      if (total > mostBytes) Fail(fmt::format("\"{}\" is too large: more than {} bytes", entry, mostBytes));
      take(std::string_view(buffer.data(), static_cast<size_t>(got)));
    }
  }
};

ZipReader::ZipReader(const fs::path& file) : archive_(std::make_unique<Archive>()) {
  archive_->name = file.string();
  std::error_code none;
  // On an error file_size gives its largest value and not 0, so a missing file goes on to
  // zip_open, which supplies the reason.
  if (fs::file_size(file, none) == 0) archive_->Fail("is empty");  // libzip would take it as an archive without entries
  int error = 0;
  archive_->zip = zip_open(file.c_str(), ZIP_RDONLY, &error);
  if (!archive_->zip) archive_->Fail(Reason(error));
  List();
}

ZipReader::ZipReader(Bytes content) : archive_(std::make_unique<Archive>()) {
  archive_->name = "zip";
  archive_->content = std::move(content);
  if (archive_->content.empty()) archive_->Fail("is empty");
  zip_error_t error;
  zip_error_init(&error);
  // The 0 leaves the memory with us: libzip reads from `content` without copying or freeing it.
  // Moving the ZipReader moves just the pointer to the Archive, so the bytes keep their address.
  zip_source_t* source = zip_source_buffer_create(archive_->content.data(), archive_->content.size(), 0, &error);
  if (source) archive_->zip = zip_open_from_source(source, ZIP_RDONLY, &error);
  if (!archive_->zip) {
    // The archive takes over the source only when opening succeeds.
    if (source) zip_source_free(source);
    archive_->Fail(Reason(error));
  }
  List();
}

// These three are defaulted here because destroying the Archive needs its full definition.
ZipReader::~ZipReader() = default;
ZipReader::ZipReader(ZipReader&&) noexcept = default;
ZipReader& ZipReader::operator=(ZipReader&&) noexcept = default;

void ZipReader::List() {
  const zip_int64_t count = zip_get_num_entries(archive_->zip, 0);
  for (zip_int64_t i = 0; i < count; ++i) {
    zip_stat_t status;
    if (zip_stat_index(archive_->zip, static_cast<zip_uint64_t>(i), 0, &status) != 0)
      archive_->Fail(zip_strerror(archive_->zip));
    // No entry is skipped, folders included, as the positions must match libzip's indices.
    entries_.push_back({status.name, status.size});
  }
}

std::optional<Bytes> ZipReader::Read(std::string_view name, uint64_t mostBytes) const {
  // The name has to match exactly, and the first of several equal ones is taken.
  const auto entry = std::ranges::find(entries_, name, &ZipEntry::name);
  if (entry == entries_.end()) return std::nullopt;
  // Comes before the reserve, so a huge declared size is refused without asking for the memory.
  // Unpack then checks what really arrives.
  if (entry->size > mostBytes) archive_->Fail(fmt::format("\"{}\" is too large: {} bytes", name, entry->size));
  Bytes content;
  content.reserve(entry->size);  // else a large one is copied each time it grows
  archive_->Unpack(static_cast<uint64_t>(entry - entries_.begin()), entry->name, mostBytes,
                   [&](std::string_view piece) { content.insert(content.end(), piece.begin(), piece.end()); });
  return content;
}

void ZipReader::Extract(const fs::path& folder, uint64_t mostBytes) const {
  uint64_t declared = 0;
  // All names and declared sizes are checked before anything is written to disk.
  for (const ZipEntry& entry : entries_) {
    if (SafePath(entry.name).empty()) archive_->Fail(fmt::format("\"{}\" would leave the folder", entry.name));
    // Subtracting can't wrap, as `declared` never passes the limit, whereas a sum of sizes could.
    // With a limit of 100 and 60 declared, an entry of 50 fails because 50 > 40.
    if (entry.size > mostBytes - declared) archive_->Fail(fmt::format("too large: more than {} bytes", mostBytes));
    declared += entry.size;
  }
  try {
    const WorkFolder work(folder);
    for (size_t i = 0; i < entries_.size(); ++i) {
      const fs::path place = (work.Path() / SafePath(entries_[i].name)).lexically_normal();  // "./" is a folder too
      // A name that ends in a slash is a folder: "a/b/" has no file name, "a/b" has.
      if (!place.has_filename()) {
        fs::create_directories(place);
        continue;
      }
      // An archive need not list the folders its files are in.
      fs::create_directories(place.parent_path());
      std::ofstream file(place, std::ios::binary);
      archive_->Unpack(i, entries_[i].name, mostBytes, [&](std::string_view piece) {
        // Unpack got its limit by value, so this doesn't change the running entry but lowers the
        // limit of the next. Of 100 bytes, a first entry of 60 leaves 40.
        mostBytes -= piece.size();
        file.write(piece.data(), static_cast<std::streamsize>(piece.size()));
      });
      // Writes are buffered, so a full disk may show up only here. A file that couldn't be opened
      // fails here too.
      if (!file.flush()) throw DataError(fmt::format("{}: cannot be written", place.string()));
    }
    // Reached only when every entry is unpacked; an exception before this leaves the target's
    // contents alone, and the work folder is removed.
    work.MoveInto(folder);
  } catch (const fs::filesystem_error& error) {
    throw DataError(error.what());
  }
}

void ZipWriter::Add(std::string name, std::string_view content) {
  // The view is used before Add returns, so the caller's text need not live longer than the call.
  Add(std::move(name), [=](const TextSink& take) { take(content); });
}

void ZipWriter::Add(std::string name, const std::function<void(const TextSink& take)>& write) {
  Deflate deflate;
  // The sink points to the local `deflate`, so `write` must not keep it. If `write` throws, no
  // entry is added.
  write(std::bind_front(&Deflate::Add, &deflate));
  entries_.push_back({std::move(name), deflate.Finish()});
}

Bytes ZipWriter::Finish() {
  // Leaves the writer empty, ready for another archive, even if something below fails.
  const std::vector<Entry> entries = std::exchange(entries_, {});
  zip_error_t error;
  zip_error_init(&error);
  const std::unique_ptr<zip_source_t, void (*)(zip_source_t*)> source(zip_source_buffer_create(nullptr, 0, 0, &error),
                                                                      zip_source_free);
  zip_t* zip = source ? zip_open_from_source(source.get(), ZIP_CREATE | ZIP_TRUNCATE, &error) : nullptr;
  if (!zip) throw DataError("zip: " + Reason(error));
  // Closing or discarding the archive drops one reference and the unique_ptr another. Without this
  // second one the result would be gone before it could be read back.
  zip_source_keep(source.get());  // closing the archive gives up its hold
  const auto fail = [&] {
    // The text belongs to the archive, so it is copied before the archive is discarded.
    const std::string reason = zip_strerror(zip);
    zip_discard(zip);
    throw DataError("zip: " + reason);
  };
  // A deque leaves its elements where they are as it grows; a vector would move them away from the
  // pointers libzip holds.
  std::deque<PackedSource> sources;  // read when the archive is closed
  for (const Entry& entry : entries) {
    zip_source_t* content = sources.emplace_back(entry.content).Open(zip);
    const zip_int64_t index = content ? zip_file_add(zip, entry.name.c_str(), content, ZIP_FL_ENC_UTF_8) : -1;
    if (index < 0) {
      // libzip owns the source only once it is added; until then it is ours to free.
      if (content) zip_source_free(content);
      fail();
    }
    zip_file_set_mtime(zip, static_cast<zip_uint64_t>(index), time(nullptr), 0);
  }
  // This is where libzip calls Answer for the contents. When it fails, the archive is still open,
  // so fail can discard it.
  if (zip_close(zip) != 0) fail();
  zip_stat_t status;
  zip_source_stat(source.get(), &status);
  Bytes archive(status.size);
  // The finished archive now lies in the buffer source, and it is copied out before the unique_ptr
  // frees that.
  if (zip_source_open(source.get()) != 0 ||
      zip_source_read(source.get(), archive.data(), archive.size()) != static_cast<zip_int64_t>(archive.size()))
    throw DataError("zip: the archive cannot be read back");
  zip_source_close(source.get());
  return archive;
}

}  // namespace engine
