/*
 * Loads the local server's certificate and private key from a folder, and makes a new pair when
 * either is missing, unreadable or out of date, or when they don't fit. The constructor ends with
 * both in memory or throws. Both are replaced together, because the certificate is signed with the
 * very key it carries.
 */
#include "server/Certificate.h"

#include <openssl/evp.h>
#include <openssl/pem.h>
#include <openssl/x509v3.h>

#include <stdexcept>

namespace {
using File = std::unique_ptr<FILE, decltype(&fclose)>;
File open(const std::filesystem::path& path, const char* mode) {
    return {std::fopen(path.c_str(), mode), fclose};
}

// One wrong letter in either file, and no client would trust the server.
bool fit(X509* certificate, EVP_PKEY* key) {
    std::unique_ptr<EVP_PKEY_CTX, decltype(&EVP_PKEY_CTX_free)> halves(EVP_PKEY_CTX_new(key, nullptr),
                                                                       EVP_PKEY_CTX_free);
    // The first check needs the certificate to be signed with its own key; the second tells
    // whether the private half belongs to the public one, which verifying alone wouldn't show.
    return X509_verify(certificate, key) == 1 && EVP_PKEY_pairwise_check(halves.get()) == 1;
}
} // namespace

Certificate::Certificate(const std::filesystem::path& folder)
    : _folder(folder),
      _certificate(nullptr, X509_free),
      _key(nullptr, EVP_PKEY_free) {
    if (auto pem = open(file(), "r")) _certificate.reset(PEM_read_X509(pem.get(), nullptr, nullptr, nullptr));
    if (auto pem = open(_folder / "server.key", "r"))
        _key.reset(PEM_read_PrivateKey(pem.get(), nullptr, nullptr, nullptr));
    // The comparison gives 0 for a date it can't read, so that counts as invalid too.
    bool valid = _certificate && _key && fit(x509(), key()) && X509_cmp_current_time(X509_get0_notBefore(x509())) < 0 &&
                 X509_cmp_current_time(X509_get0_notAfter(x509())) > 0;
    if (!valid) make();
}

void Certificate::make() {
    _key.reset(EVP_EC_gen("P-256"));
    _certificate.reset(X509_new());
    // Versions count from 0, so 2 means version 3, which extensions need.
    X509_set_version(x509(), 2);
    ASN1_INTEGER_set(X509_get_serialNumber(x509()), 1);
    ASN1_TIME_set_string_X509(X509_getm_notBefore(x509()), "19500101000000Z"); // whatever the device's clock says
    ASN1_TIME_set_string_X509(X509_getm_notAfter(x509()), "99991231235959Z");
    X509_set_pubkey(x509(), key());
    auto* name = X509_get_subject_name(x509());
    X509_NAME_add_entry_by_txt(name, "CN", MBSTRING_ASC, reinterpret_cast<const unsigned char*>("127.0.0.1"), -1, -1,
                               0);
    X509_set_issuer_name(x509(), name);
    // TLS clients generally compare the address with this list rather than with the common name.
    std::unique_ptr<X509_EXTENSION, decltype(&X509_EXTENSION_free)> address(
        X509V3_EXT_conf_nid(nullptr, nullptr, NID_subject_alt_name, "IP:127.0.0.1,DNS:localhost"), X509_EXTENSION_free);
    X509_add_ext(x509(), address.get(), -1);
    // The signature covers what was set above, so it comes last.
    if (!X509_sign(x509(), key(), EVP_sha256())) throw std::runtime_error("no certificate can be made");

    auto certificate = open(file(), "w");
    auto secret = open(_folder / "server.key", "w");
    // The rights are narrowed while the file is still empty, before the key is written.
    std::filesystem::permissions(_folder / "server.key",
                                 std::filesystem::perms::owner_read | std::filesystem::perms::owner_write);
    if (!certificate || !secret || !PEM_write_X509(certificate.get(), x509()) ||
        !PEM_write_PrivateKey(secret.get(), key(), nullptr, nullptr, 0, nullptr, nullptr))
        throw std::runtime_error("the server's keys can't be kept in " + _folder.string());
}
