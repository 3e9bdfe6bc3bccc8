#pragma once

#include <string>

/// The account that the next login uses. It outlasts the program; its password is stored enciphered.
namespace Account {

std::string UserName();
std::string Password();
void Store(const std::string& userName, const std::string& password);
/// The game password that belongs to an account of the publisher.
std::string DerivePassword(const std::string& publisherId);

} // namespace Account
