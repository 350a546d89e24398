using System.Security.Cryptography;
using System.Text;

namespace Backend;

/// <summary>Secrets are kept only in forms that do not give them away.</summary>
internal static class Secrets
{
    /// <summary>How often a password is stirred. Only tests, whose passwords nobody wants, take fewer.</summary>
    internal static int Rounds { get; set; } = 600_000;

    public static string New(int bytes = 24) =>
        Convert.ToBase64String(RandomNumberGenerator.GetBytes(bytes)).Replace('+', '-').Replace('/', '_').TrimEnd('=');

    /// <summary>For long random texts, which nobody can guess.</summary>
    public static string Digest(string secret) =>
        Convert.ToHexStringLower(SHA256.HashData(Encoding.UTF8.GetBytes(secret)));

    /// <summary>For passwords, which somebody could try: salted, and slow to compute.</summary>
    public static string HashPassword(string password)
    {
        var salt = RandomNumberGenerator.GetBytes(16);
        return $"{Convert.ToHexString(salt)}:{Convert.ToHexString(Derive(password, salt))}";
    }

    public static bool IsPassword(string password, string hash)
    {
        var parts = hash.Split(':');
        return parts.Length == 2 && CryptographicOperations.FixedTimeEquals(
            Derive(password, Convert.FromHexString(parts[0])), Convert.FromHexString(parts[1]));
    }

    private static byte[] Derive(string password, byte[] salt) =>
        Rfc2898DeriveBytes.Pbkdf2(password, salt, Rounds, HashAlgorithmName.SHA256, 32);
}
