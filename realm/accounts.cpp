// Signing in, new accounts, forgotten passwords, other services; the page that signs in with one of those.
#include "engine/core/encode.h"
#include "engine/platform/http.h"
#include "realm/realm.h"
#include "realm/world.h"

using enum PacketCodeCSS;

namespace {
enum Texts : i32 { kWrongPassword = 34, kFillIn = 1384, kNewPassword = 200130, kNewMail, kNameTaken, kNoAccount };

// The answer to a sign-in begins alike for both kinds.
OutPacket signedIn(Peer& p, PacketCodeCSS code, RealmAccount& account) {
  account.language = p.account ? p.account->language : p.language;  // it may have been changed since this link began
  p.account = &account;
  account.token = str("token-", account.id, "-", ++account.logins);
  OutPacket answer(code);
  answer.AddUInt8(0).AddUInt32(account.id).AddString(str("account-", account.id)).AddBool(true).AddString(account.token);
  return answer;
}
void refuse(Peer& p, PacketCodeCSS code, u8 result, i32 text) { p.send(OutPacket(code).AddUInt8(result).AddInt32(text)); }

void login(Peer& p, InPacket& in) {
  std::string name = in.GetString(), password = in.GetString();
  auto* account = p.realm.state.accountNamed(name);
  if (!account || account->password != password) return refuse(p, NORMAL_LOGIN, 1, account ? kWrongPassword : kNoAccount);
  p.send(signedIn(p, NORMAL_LOGIN, *account).AddString(name).AddString(password));
}
void socialLogin(Peer& p, InPacket& in) {
  u8 provider = in.GetUInt8();
  std::string identity = in.GetString(), mail = in.GetString();
  auto* account = p.realm.state.accountOf(provider, identity);
  if (!account) return p.send(OutPacket(SOCIAL_LOGIN).AddUInt8(3).AddUInt8(provider).AddString(identity).AddString(mail));
  if (account->password.empty())
    return p.send(OutPacket(SOCIAL_LOGIN).AddUInt8(2).AddString(account->mail).AddUInt32(account->id));
  p.send(signedIn(p, SOCIAL_LOGIN, *account).AddString(identity).AddUInt8(provider).AddBool(false));
}

void createAccount(Peer& p, InPacket& in) {
  auto& state = p.realm.state;
  bool social = in.GetBool();
  std::string name = in.GetString(), password = in.GetString();
  in.GetString();
  std::string mail = in.GetString();
  in.GetUInt32();
  if (name.empty() || password.empty()) return refuse(p, NORMAL_REGISTER, social ? 2 : 1, kFillIn);
  if (state.accountNamed(name)) return refuse(p, NORMAL_REGISTER, social ? 2 : 1, kNameTaken);
  auto& account = *state.account(name, password);
  account.characters.clear();
  account.mail = mail;
  if (u8 provider = in.GetUInt8()) account.services.emplace_back(provider, in.GetString());
  p.send(OutPacket(NORMAL_REGISTER).AddUInt8(0));
  p.send(signedIn(p, NORMAL_LOGIN, account).AddString(name).AddString(password));
}
void completeAccount(Peer& p, InPacket& in) {
  std::string name = in.GetString(), password = in.GetString(), mail = in.GetString();
  auto* account = p.realm.state.account(in.GetUInt32());
  auto* other = p.realm.state.accountNamed(name);
  if (!account || (other && other != account)) return refuse(p, UPDATE_LEGACY_ACCOUNT, 1, account ? kNameTaken : kNoAccount);
  account->name = name, account->password = password, account->mail = mail;
  p.send(OutPacket(UPDATE_LEGACY_ACCOUNT).AddUInt8(0));
  p.send(signedIn(p, NORMAL_LOGIN, *account).AddString(name).AddString(password));
}
void recover(Peer& p, InPacket& in) {
  auto* account = p.realm.state.accountNamed(in.GetString());
  if (account) account->password = in.GetString();
  refuse(p, PASSWORD_RECOVERY, account ? 0 : 1, account ? kNewPassword : kNoAccount);
}

// New password or address: the value twice, the account, its token.
void change(Peer& p, InPacket& in, PacketCodeCSS code, std::string RealmAccount::* field, i32 text) {
  std::string value = in.GetString();
  in.GetString();
  auto* account = p.realm.state.account(in.GetUInt32());
  bool allowed = account && in.GetString() == account->token;
  if (allowed) account->*field = value;
  refuse(p, code, allowed, allowed ? text : kNoAccount);
}

void listServices(Peer& p, InPacket& in) {
  OutPacket answer(GET_SOCIAL_NETWORKS);
  if (!p.account || in.GetString() != p.account->token) return p.send(answer.AddUInt8(1));
  answer.AddUInt8(0).AddUInt8(u8(p.account->services.size()));
  for (auto& s : p.account->services) answer.AddUInt8(s.first);
  p.send(answer);
}
void addService(Peer& p, InPacket& in) {
  OutPacket answer(ASSOCIATE_SOCIAL_NETWORK);
  if (!p.account || in.GetString() != p.account->token) return p.send(answer.AddUInt8(2));
  u8 provider = in.GetUInt8();
  std::string identity = in.GetString();
  if (p.realm.state.accountOf(provider, identity)) return p.send(answer.AddUInt8(1).AddString(inWords(p, 205313)));
  p.account->services.emplace_back(provider, identity);
  p.send(answer.AddUInt8(0).AddUInt8(provider).AddString(inWords(p, 205314)));
}

// ---- the human check: four digits as a tiny picture, drawn from the lowest row up

void showDigits(Peer& p, OutPacket answer) {
  static constexpr u16 shapes[] = {0x7B6F, 0x2C97, 0x73E7, 0x73CF, 0x5BC9,
                                   0x79CF, 0x79EF, 0x7249, 0x7BEF, 0x7BCF};  // top row first
  static u32 turn = 0;
  p.captcha.clear();
  for (u32 value = 7351 + 1234 * turn++, i = 0; i < 4; ++i, value /= 10) p.captcha += char('0' + value % 10);
  for (char digit : p.captcha)
    for (int row = 4; row >= 0; --row)
      for (int column = 0; column < 3; ++column) answer.AddBool(shapes[digit - '0'] >> (14 - row * 3 - column) & 1);
  p.send(answer);
}
template <class Code>
void addCaptcha(Realm& realm, Code ask, Code result) {
  realm.on(ask, [ask](Peer& p, InPacket&) { showDigits(p, OutPacket(ask).AddBool(true)); });
  realm.on(result, [result](Peer& p, InPacket& in) {
    if (in.GetString() == p.captcha) p.send(OutPacket(result).AddUInt8(0));
    else showDigits(p, OutPacket(result).AddUInt8(1));
  });
}

// ---- the login page: whoever follows one of its links is signed in with that service

std::string linkBack(sv provider, sv person, bool accountManager) {
  std::string facts = str(R"({"status":true,"provider":")", provider, R"(","id":")", person, "-", provider, R"(","email":")",
                          person, R"(@example.org","error":"","meta":"page","schema":"vrmkz"})");
  return str("vrmkz://login?callback=", escapedForAddress(base64(facts)), "&amp;error=&amp;status=1&amp;provider=", provider,
             "&amp;accMgr=", accountManager ? "True" : "False");
}
WebAnswer loginPage(const WebRequest& r) {
  auto value = [&](const char* name) { return r.query.contains(name) ? r.query.at(name) : ""; };
  std::string page = "<!doctype html><meta charset=utf-8><title>Sign in</title><h1>Who are you?</h1>\n";
  for (sv provider : {"google", "apple", "facebook", "facebook_ph"})
    for (sv person : {"maren", "tobbin"})
      if (std::string chosen = value("s"); chosen.empty() || chosen == provider)
        page += str("<p><a href=\"", linkBack(provider, person, value("a") == "True"), "\">", person, " (", provider, ")</a>\n");
  return {200, page, "text/html; charset=utf-8"};
}
}  // namespace

void addAccounts(Realm& realm) {
  realm.on(NORMAL_LOGIN, login);
  realm.on(SOCIAL_LOGIN, socialLogin);
  realm.on(NORMAL_REGISTER, createAccount);
  realm.on(UPDATE_LEGACY_ACCOUNT, completeAccount);
  realm.on(PASSWORD_RECOVERY, recover);
  realm.on(PASSWORD_CHANGE, [](Peer& p, InPacket& in) { change(p, in, PASSWORD_CHANGE, &RealmAccount::password, kNewPassword); });
  realm.on(EMAIL_CHANGE, [](Peer& p, InPacket& in) { change(p, in, EMAIL_CHANGE, &RealmAccount::mail, kNewMail); });
  realm.on(GET_SOCIAL_NETWORKS, listServices);
  realm.on(ASSOCIATE_SOCIAL_NETWORK, addService);
  addCaptcha(realm, CAPTCHA, CAPTCHA_RESULT);
  addCaptcha(realm, PacketCode::CAPTCHA, PacketCode::CAPTCHA_RESULT);
  realm.onHttp("/login", loginPage);
  realm.onHttp("/delete-account", [](const WebRequest&) { return WebAnswer{200, "ok"}; });
}
