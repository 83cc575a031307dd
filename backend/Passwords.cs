using System.Security.Cryptography;
using System.Text;

namespace Backend;

/// <summary>Hashes secrets for storage: passwords slowly and with a salt, long random keys quickly.</summary>
internal static class Passwords
{
    private const int _iterations = 210_000, _length = 32;

    /// <summary>
    /// A hash that no password matches. It is checked for unknown names, so that the response time does not reveal which names exist.
    /// </summary>
    public static readonly string None =
        $"{_iterations}.{Convert.ToBase64String(new byte[16])}.{Convert.ToBase64String(new byte[_length])}";

    public static Task<string> Hash(string password) => Task.Run(() =>
    {
        var salt = RandomNumberGenerator.GetBytes(16);
        return $"{_iterations}.{Convert.ToBase64String(salt)}.{Convert.ToBase64String(Derive(password, salt, _iterations))}";
    });

    public static Task<bool> Matches(string password, string hash) => Task.Run(() =>
    {
        var parts = hash.Split('.');
        var derived = Derive(password, Convert.FromBase64String(parts[1]), int.Parse(parts[0]));
        return CryptographicOperations.FixedTimeEquals(derived, Convert.FromBase64String(parts[2]));
    });

    private static byte[] Derive(string password, byte[] salt, int iterations) =>
        Rfc2898DeriveBytes.Pbkdf2(password.Normalize(), salt, iterations, HashAlgorithmName.SHA512, _length);

    public static string NewKey() => Convert.ToHexStringLower(RandomNumberGenerator.GetBytes(32));

    public static string HashKey(string key) => Convert.ToHexStringLower(SHA256.HashData(Encoding.UTF8.GetBytes(key)));
}
