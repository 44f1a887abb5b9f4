// Comments, checklists, data of parts, the default layout and the company's logo.
#include "engine/data/Text.h"
#include "shell/ApplicationManager.h"
#include "shell/MainThreadInvoker.h"
#include "web/Escaping.h"
#include "web/RefusalText.h"
#include "web/WebClientManager.h"

namespace brindlow {

using engine::Guid;
using engine::Job;

Job<Reply<std::vector<SessionComment>>> WebClientManager::GetCommentsAsync(std::string sessionName, Guid modelId) {
  return Run([=](WebClientManager& self) {
    std::string path = "MultiUserSessions/CommentList/Session/" + Escaping::Data(sessionName);
    if (!modelId.IsEmpty()) path += "/Model/" + modelId.ToText();
    auto reply = self.GetXML<std::vector<SessionComment>>(path);
    if (reply)
      for (SessionComment& comment : *reply.Result) comment.Text = DecodedHtml(comment.Text);
    return reply;
  });
}

Job<Reply<SessionComment>> WebClientManager::GetCommentAsync(std::string commentId) {
  return Run([=](WebClientManager& self) -> Reply<SessionComment> {
    auto reply = self.GetXML<std::vector<SessionComment>>("MultiUserSessions/CommentInfo/" + Escaping::Name(commentId));
    if (!reply || reply.Result->empty()) return {{}, reply.Error};
    SessionComment& comment = reply.Result->front();
    comment.Text = DecodedHtml(comment.Text);
    return {std::move(comment), ""};
  });
}

Job<std::string> WebClientManager::DeleteById(std::string path, Guid id) {
  return Run([=](WebClientManager& self) -> std::string {
    const Reply<HttpReply> reply = self.PostText(path, "Id=" + id.ToText());
    if (!reply) return reply.Error;
    return reply.Result->Status == 200 ? "" : RefusalText(*reply.Result);
  });
}

Job<std::string> WebClientManager::DeleteCommentAsync(Guid commentID) {
  return DeleteById("MultiUserSessions/DeleteComments", commentID);
}

Job<std::string> WebClientManager::DeleteTemplateInstanceAsync(Guid templateInstanceID) {
  return DeleteById("MultiUserSessions/DeleteTemplateInstances", templateInstanceID);
}

Job<Reply<std::vector<ChecklistIdentifier>>> WebClientManager::GetAvailableChecklistsAsync() {
  return Run([](WebClientManager& self) {
    return self.GetXML<std::vector<ChecklistIdentifier>>("MultiUserSessions/Templates?DataType=Checklist");
  });
}

Job<Reply<std::vector<ChecklistInstanceIdentifier>>> WebClientManager::GetChecklistInstancesAsync(
    std::string sessionName) {
  return Run([=](WebClientManager& self) {
    return self.GetXML<std::vector<ChecklistInstanceIdentifier>>(
        "MultiUserSessions/TemplateInstances?DataType=Checklist&HasFile=True&SessionName=" +
        Escaping::Data(sessionName));
  });
}

Job<Reply<Guid>> WebClientManager::CheckoutNewTemplateInstanceAsync(Guid templateID, std::string templateName,
                                                                    std::string templateDescription,
                                                                    std::string sessionName) {
  return Run([=](WebClientManager& self) -> Reply<Guid> {
    const Reply<HttpReply> reply = self.PostText("MultiUserSessions/NewTemplateInstance/" + templateID.ToText(),
                                                 "Name=" + Escaping::FormValue(templateName) +
                                                     "&Description=" + Escaping::FormValue(templateDescription) +
                                                     "&SessionName=" + Escaping::Data(sessionName));
    if (!reply) return {{}, reply.Error};
    if (reply.Result->Status != 200) return {{}, RefusalText(*reply.Result)};
    const std::optional<Guid> id = Guid::Parse(engine::Trim(reply.Result->Body));
    if (!id) return {{}, RefusalText(*reply.Result)};
    return {*id, ""};
  });
}

Job<Reply<ItemData>> WebClientManager::RequestItemDataAsync(Guid id, std::string itemName) {
  return Run([=](WebClientManager& self) {
    return self.GetXML<ItemData>("/binarymodels/" + id.ToText() + "/" + Escaping::Name(itemName));
  });
}

// The reply is "key=model id&key=experience name", perhaps with a third pair; the keys don't matter.
void WebClientManager::GetDefaultLayoutAsync() {
  Run([](WebClientManager& self) {
    const Reply<std::string> reply = self.GetText("userdata/DefaultLayout");
    const std::string text = reply.Result.value_or("");
    std::vector<std::string> pieces;
    for (std::string_view pair : engine::Split(text, '&'))
      for (std::string_view piece : engine::Split(pair, '=')) pieces.emplace_back(piece);
    if (pieces.size() != 4 && pieces.size() != 6) pieces.assign(4, "");
    const auto use = [client = self.weak_from_this(), hasFailed = !reply, modelId = pieces[1],
                      experienceName = pieces[3]] {
      static std::weak_ptr<WebClientManager> known;  // that the details are of
      const std::shared_ptr<WebClientManager> present = Instance();
      if (!present || client.lock() != present || (hasFailed && known.lock() == present)) return;
      known = client;
      ApplicationManager::Instance().SetDefaultLayoutDetails(modelId, experienceName);
    };
    MainThreadInvoker::Invoke(use);
  });
}

Job<engine::Image> WebClientManager::GetCompanyLogoAsync() {
  return Run([](WebClientManager& self) {
    const Reply<HttpReply> reply = self.Send({.Address = "userdata/companylogo.png"});
    if (!reply || reply.Result->Status != 200) return engine::Image();
    return engine::Image::Decode(engine::AsBytes(reply.Result->Body));
  });
}

}  // namespace brindlow
