using System.Security.Cryptography;
using System.Security.Cryptography.X509Certificates;

namespace Blastrix.Server;

/// <summary>Creates the server's self-signed certificate. Games verify its key with the invitation.</summary>
internal static class ServerCertificate
{
    public static (string Certificate, string Key) FindOrCreate(string folder)
    {
        var (certificate, key) = (Path.Combine(folder, "certificate.pem"), Path.Combine(folder, "key.pem"));
        if (File.Exists(certificate) && File.Exists(key)) return (certificate, key);

        using var pair = ECDsa.Create(ECCurve.NamedCurves.nistP256);
        var request = new CertificateRequest("CN=Blastrix server", pair, HashAlgorithmName.SHA256);
        // Server authentication.
        request.CertificateExtensions.Add(new X509EnhancedKeyUsageExtension([new Oid("1.3.6.1.5.5.7.3.1")], false));
        using var made = request.CreateSelfSigned(DateTimeOffset.UtcNow.AddDays(-1), DateTimeOffset.UtcNow.AddYears(50));
        PrivateFiles.Create(key);
        File.WriteAllText(key, pair.ExportPkcs8PrivateKeyPem());
        File.WriteAllText(certificate, made.ExportCertificatePem());
        return (certificate, key);
    }
}
