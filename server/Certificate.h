#pragma once
#include <openssl/x509.h>

#include <filesystem>
#include <memory>

// The key pair of the local server. It is made once and kept, since the client pins it.
class Certificate {
public:
    explicit Certificate(const std::filesystem::path& folder);
    X509* x509() const { return _certificate.get(); }
    EVP_PKEY* key() const { return _key.get(); }
    std::filesystem::path file() const { return _folder / "server.pem"; }

private:
    void make();
    std::filesystem::path _folder;
    std::unique_ptr<X509, decltype(&X509_free)> _certificate;
    std::unique_ptr<EVP_PKEY, decltype(&EVP_PKEY_free)> _key;
};
