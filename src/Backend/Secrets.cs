using System.Globalization;
using System.Security.Cryptography;
using System.Text;

namespace Backend;

/// <summary>Creates random secrets, and hashes secrets and passwords for storage.</summary>
internal static class Secrets
{
    /// <summary>The PBKDF2 rounds of new hashes. Tests use fewer.</summary>
    internal static int Iterations { get; set; } = 600_000;

    public static string Create(int bytes = 24) =>
        Convert.ToBase64String(RandomNumberGenerator.GetBytes(bytes)).Replace('+', '-').Replace('/', '_').TrimEnd('=');

    /// <summary>Hashes a long random secret. Too fast for passwords, which can be guessed.</summary>
    public static string Digest(string secret) =>
        Convert.ToHexStringLower(SHA256.HashData(Encoding.UTF8.GetBytes(secret)));

    /// <summary>Hashes a password with a salt, slowly, so that guessing takes long.</summary>
    public static string HashPassword(string password)
    {
        var salt = RandomNumberGenerator.GetBytes(16);
        return $"{Iterations}:{Convert.ToHexString(salt)}:{Convert.ToHexString(Derive(password, salt, Iterations))}";
    }

    public static bool IsPassword(string password, string hash)
    {
        var parts = hash.Split(':');
        return CryptographicOperations.FixedTimeEquals(
            Derive(password, Convert.FromHexString(parts[1]), IterationsOf(hash)), Convert.FromHexString(parts[2]));
    }

    /// <summary>Whether a hash has fewer rounds than new ones get.</summary>
    public static bool IsOutdated(string hash) => IterationsOf(hash) < Iterations;

    private static int IterationsOf(string hash) =>
        int.Parse(hash.AsSpan(0, hash.IndexOf(':')), CultureInfo.InvariantCulture);

    private static byte[] Derive(string password, byte[] salt, int rounds) =>
        Rfc2898DeriveBytes.Pbkdf2(password, salt, rounds, HashAlgorithmName.SHA256, 32);
}
