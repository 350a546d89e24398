using System.Security.Cryptography;
using System.Text;

namespace Orvo.Core.Persistence;

/// <summary>Encrypts what the device stores about its user. The key has 32 characters and is in a file that only this
/// user can read. The file is created on first use. An administrator can provide it instead, so that several
/// installations can read each other's values.</summary>
internal static class SecretCipher
{
    private const string KeyFile = "preferences.key";
    private const int KeyLength = 32;
    private const char Separator = '~';

    // The initialisation vector is always zero. Different texts still begin differently, with their checksums.
    public static string Encrypt(string text)
    {
        using var cipher = CreateCipher();
        return Convert.ToBase64String(
            cipher.EncryptCbc(Encoding.UTF8.GetBytes(Checksum(text) + Separator + text), new byte[16]));
    }

    public static string Decrypt(string entry)
    {
        using var cipher = CreateCipher();
        var plain = Encoding.UTF8.GetString(cipher.DecryptCbc(Convert.FromBase64String(entry), new byte[16]));
        var end = plain.IndexOf(Separator);
        if (end < 0 || plain[..end] != Checksum(plain[(end + 1)..]))
            throw new CryptographicException("SecureApplicationPersistentValue: Object is corrupted");
        return plain[(end + 1)..];
    }

    /// <summary>Computes a checksum, by which damaged entries and wrong keys are recognised.</summary>
    private static string Checksum(string text) => Convert.ToBase64String(MD5.HashData(Encoding.UTF8.GetBytes(text)));

    private static Aes CreateCipher()
    {
        // A file that was written by hand ends with a line feed.
        var key = DeviceFile.ReadOrCreate(
            Stage.Running.Host.Folders.Data, KeyFile, MakeKey, static key => key.TrimEnd().Length == KeyLength);
        var cipher = Aes.Create();
        cipher.Key = Encoding.ASCII.GetBytes(key.TrimEnd());
        return cipher;
    }

    private static string MakeKey() =>
        RandomNumberGenerator.GetString("0123456789ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz", KeyLength);
}
