/*
 * Gives a server one lasting certificate: OwnCertificate returns the text stored in the database,
 * and only if there is none has Make create a P-256 key and a certificate signed with it, which it
 * then stores. Both are in one PEM text, the key first.
 */
#include "service/program/certificate.h"
#include "service/database.h"
#include <openssl/pem.h>
#include <openssl/x509.h>
#include <memory>

namespace service {

// Lets unique_ptr call a C library's free function without storing a pointer to it.
template <auto Free>
struct Freed {
    void operator()(auto* object) const { Free(object); }
};

// Games remember it as a whole, so nobody reads what it says.
static std::string Make() {
    const std::unique_ptr<EVP_PKEY, Freed<EVP_PKEY_free>> key(EVP_EC_gen("P-256"));
    const std::unique_ptr<X509, Freed<X509_free>> certificate(X509_new());
    X509_NAME* name = X509_get_subject_name(certificate.get());
    const auto* text = reinterpret_cast<const unsigned char*>("Lantern Road");
    X509_set_version(certificate.get(), X509_VERSION_3);
    X509_NAME_add_entry_by_txt(name, "CN", MBSTRING_UTF8, text, -1, -1, 0);
    // Issuer and subject are the same, as the certificate is signed with its own key. `name`
    // belongs to the certificate and isn't freed separately.
    X509_set_issuer_name(certificate.get(), name);
    ASN1_TIME_set_string(X509_getm_notBefore(certificate.get()), "20000101000000Z");  // whatever the clocks say
    ASN1_TIME_set_string(X509_getm_notAfter(certificate.get()), "99991231235959Z");
    X509_set_pubkey(certificate.get(), key.get());
    const std::unique_ptr<BIO, Freed<BIO_free>> file(BIO_new(BIO_s_mem()));
    const bool isMade = X509_sign(certificate.get(), key.get(), EVP_sha256()) &&
                        PEM_write_bio_PKCS8PrivateKey(file.get(), key.get(), nullptr, nullptr, 0, nullptr, nullptr) &&
                        PEM_write_bio_X509(file.get(), certificate.get());
    if (!isMade) throw std::runtime_error("can't make a certificate");
    const char* pem = nullptr;
    // `pem` points into memory that belongs to `file`, so the text is copied before that is freed.
    const long size = BIO_get_mem_data(file.get(), &pem);
    return {pem, std::size_t(size)};
}

std::string OwnCertificate(const std::filesystem::path& database) {
    Database opened(database);
    opened.Run("CREATE TABLE IF NOT EXISTS certificate (pem TEXT NOT NULL)");
    if (const auto made = opened.Text("SELECT pem FROM certificate")) return *made;
    const std::string pem = Make();
    opened.Do("INSERT INTO certificate (pem) VALUES (?)", pem);
    return pem;
}

}
