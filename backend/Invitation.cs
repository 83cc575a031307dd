using System.Diagnostics.CodeAnalysis;
using System.Globalization;
using System.Security.Cryptography;
using System.Security.Cryptography.X509Certificates;

namespace Backend;

/// <summary>The line with which a host invites players, as in "rockclub.example:7443/9F3A…/K7Q2XTD9BM4H".</summary>
/// <param name="Fingerprint">
/// The first half of the SHA-256 hash of the server's public key, in hexadecimal. Games only connect to a server with this key.
/// </param>
/// <param name="JoinCode">The code that new players need to join.</param>
public sealed record Invitation(string Host, int Port, string Fingerprint, string JoinCode)
{
    public const int DefaultPort = 7443;
    private const int _fingerprintBytes = 16;

    public Uri Address => new UriBuilder(Uri.UriSchemeHttps, Host, Port).Uri;

    /// <summary>Also accepts spaces in the line and https:// before it.</summary>
    public static bool TryParse(string? text, [NotNullWhen(true)] out Invitation? invitation)
    {
        invitation = null;
        text = string.Concat((text ?? "").Where(letter => !char.IsWhiteSpace(letter)));
        const string scheme = "https://";
        if (text.StartsWith(scheme, StringComparison.OrdinalIgnoreCase)) text = text[scheme.Length..];
        if (text.Split('/') is not [var address, var fingerprint, { Length: > 0 } code]) return false;
        if (fingerprint.Length != 2 * _fingerprintBytes || !fingerprint.All(char.IsAsciiHexDigit)) return false;

        if (!TryParseAddress(address, DefaultPort, out var host, out var port)) return false;
        invitation = new(host, port, fingerprint.ToUpperInvariant(), code);
        return true;
    }

    /// <summary>Reads a name or number with or without a port.</summary>
    public static bool TryParseAddress(string address, int defaultPort, out string host, out int port)
    {
        (host, port) = (address, defaultPort);
        // An IPv6 address contains colons and is in brackets.
        var colon = address.IndexOf(':', address.LastIndexOf(']') + 1);
        if (colon >= 0)
        {
            host = address[..colon];
            if (!int.TryParse(address[(colon + 1)..], NumberStyles.None, CultureInfo.InvariantCulture, out port) || port is 0 or > 65535)
                return false;
        }
        return Uri.CheckHostName(host) != UriHostNameType.Unknown;
    }

    public static string FingerprintOf(X509Certificate2 certificate) =>
        Convert.ToHexString(SHA256.HashData(certificate.PublicKey.ExportSubjectPublicKeyInfo()).AsSpan(0, _fingerprintBytes));

    /// <summary>
    /// Returns whether the server's certificate has the key from the invitation. Nothing else is checked, because the certificate may be
    /// self-signed.
    /// </summary>
    public bool IsFrom(X509Certificate2? certificate) => certificate != null && FingerprintOf(certificate) == Fingerprint;

    public override string ToString() => $"{Host}:{Port}/{Fingerprint}/{JoinCode}";
}
