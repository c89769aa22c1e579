/*
 * Computes SHA-1 digests with OpenSSL, of bytes in memory or of a file read piece by piece, so
 * that a large file never has to fit into memory.
 */
#include "game/core/HashHelper.h"

#include "engine/base/Log.h"

#include <openssl/evp.h>

#include <fstream>
#include <memory>
#include <vector>

namespace {
class Sha1 {
public:
    Sha1() { EVP_DigestInit_ex(_context.get(), EVP_sha1(), nullptr); }
    void add(std::string_view bytes) { EVP_DigestUpdate(_context.get(), bytes.data(), bytes.size()); }
    // Ends the digest, so it is called once, after the last `add`.
    std::string text() {
        unsigned char digest[EVP_MAX_MD_SIZE];
        unsigned size = 0;
        EVP_DigestFinal_ex(_context.get(), digest, &size);
        std::string hexadecimal;
        for (unsigned i = 0; i < size; ++i) hexadecimal += fmt::format("{:02x}", digest[i]);
        return hexadecimal;
    }

private:
    std::unique_ptr<EVP_MD_CTX, decltype(&EVP_MD_CTX_free)> _context{EVP_MD_CTX_new(), EVP_MD_CTX_free};
};
} // namespace

std::string HashHelper::SHA1::getHashByString(std::string_view text) {
    Sha1 hash;
    hash.add(text);
    return hash.text();
}

std::string HashHelper::SHA1::getHashByFilePath(const std::filesystem::path& path) {
    std::ifstream file(path, std::ios::binary);
    if (!file) {
        logInfo("SHA1 - file not found - {}", path.string());
        return {};
    }
    Sha1 hash;
    std::vector<char> part(1 << 18);
    // The last piece is usually short and makes `read` fail, yet its bytes count: 600000 bytes
    // come as 262144, 262144 and 75712.
    while (file.read(part.data(), static_cast<std::streamsize>(part.size())) || file.gcount() > 0)
        hash.add({part.data(), static_cast<std::size_t>(file.gcount())});
    return hash.text();
}
