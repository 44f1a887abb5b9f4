#pragma once

#include <algorithm>
#include <span>
#include <string>

namespace brindlow {

// Which part of a list is on show, when the list is turned page by page.
class Pager {
 public:
  explicit Pager(int pageSize = 1) { SetPageSize(pageSize); }

  int PageSize() const { return pageSize_; }
  void SetPageSize(int pageSize) { pageSize_ = std::max(pageSize, 1); }
  int Count() const { return count_; }
  // The length of the whole list. When the page on show lies beyond its end, the last page is shown.
  void SetCount(int count) {
    count_ = std::max(count, 0);
    page_ = std::min(page_, std::max(PageCount() - 1, 0));
  }

  int Page() const { return page_; }  // from 0
  void SetPage(int page) { page_ = std::max(page, 0); }
  int PageCount() const { return count_ / pageSize_ + (count_ % pageSize_ != 0); }
  int Offset() const { return page_ * pageSize_; }  // the index of the page's first item

  bool HasPrevious() const { return page_ > 0; }
  bool HasNext() const { return page_ + 1 < PageCount(); }
  void Previous() { page_ -= HasPrevious(); }
  void Next() { page_ += HasNext(); }

  // "2 of 3"; empty for an empty list.
  std::string Text() const {
    return count_ == 0 ? "" : std::to_string(page_ + 1) + " of " + std::to_string(PageCount());
  }

  // The items of the page on show.
  template <class List>
  auto PageOf(const List& list) const {
    const std::span all(list);
    const size_t first = std::min<size_t>(Offset(), all.size());
    return all.subspan(first, std::min<size_t>(pageSize_, all.size() - first));
  }

 private:
  int pageSize_ = 1;
  int count_ = 0;
  int page_ = 0;
};

}  // namespace brindlow
