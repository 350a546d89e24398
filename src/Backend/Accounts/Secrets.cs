using System.Globalization;
using System.Security.Cryptography;
using System.Text;

namespace Backend;

/// <summary>Secrets are kept only in forms that do not give them away.</summary>
internal static class Secrets
{
    /// <summary>Of hashes that don't say it.</summary>
    private const int FirstRounds = 600_000;

    /// <summary>How often a password is stirred; computers become quicker. Only tests, whose passwords nobody wants,
    /// take fewer.</summary>
    internal static int Rounds { get; set; } = FirstRounds;

    public static string New(int bytes = 24) =>
        Convert.ToBase64String(RandomNumberGenerator.GetBytes(bytes)).Replace('+', '-').Replace('/', '_').TrimEnd('=');

    /// <summary>For long random texts, which nobody can guess.</summary>
    public static string Digest(string secret) =>
        Convert.ToHexStringLower(SHA256.HashData(Encoding.UTF8.GetBytes(secret)));

    /// <summary>For passwords, which somebody could try: salted, and slow to compute.</summary>
    public static string HashPassword(string password)
    {
        var salt = RandomNumberGenerator.GetBytes(16);
        return $"{Rounds}:{Convert.ToHexString(salt)}:{Convert.ToHexString(Derive(password, salt, Rounds))}";
    }

    public static bool IsPassword(string password, string hash)
    {
        var parts = hash.Split(':');
        return parts.Length >= 2 && CryptographicOperations.FixedTimeEquals(
            Derive(password, Convert.FromHexString(parts[^2]), RoundsOf(hash)), Convert.FromHexString(parts[^1]));
    }

    /// <summary>It is easier to guess than one that is made today.</summary>
    public static bool IsOutdated(string hash) => RoundsOf(hash) < Rounds;

    private static int RoundsOf(string hash) =>
        hash.Split(':') is [var rounds, _, _] ? int.Parse(rounds, CultureInfo.InvariantCulture) : FirstRounds;

    private static byte[] Derive(string password, byte[] salt, int rounds) =>
        Rfc2898DeriveBytes.Pbkdf2(password, salt, rounds, HashAlgorithmName.SHA256, 32);
}
