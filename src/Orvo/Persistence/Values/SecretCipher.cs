using System.Security.Cryptography;
using System.Text;

namespace Orvo.Core.Persistence;

/// <summary>Hides what the device keeps about its user. The key lies in a file that only its user can read: 32
/// characters, which a deployment may bring along where several installations read each other's values, and which are
/// else made once.</summary>
internal static class SecretCipher
{
    private const string KeyFile = "preferences.key";
    private const int KeyLength = 32;
    private const char Separator = '~';

    public static string Hide(string text)
    {
        using var cipher = Create();
        return Convert.ToBase64String(
            cipher.EncryptCbc(Encoding.UTF8.GetBytes(Checksum(text) + Separator + text), new byte[16]));
    }

    public static string Reveal(string entry)
    {
        using var cipher = Create();
        var plain = Encoding.UTF8.GetString(cipher.DecryptCbc(Convert.FromBase64String(entry), new byte[16]));
        var end = plain.IndexOf(Separator);
        if (end < 0 || plain[..end] != Checksum(plain[(end + 1)..]))
            throw new CryptographicException("SecureApplicationPersistentValue: Object is corrupted");
        return plain[(end + 1)..];
    }

    private static string Checksum(string text) => Convert.ToBase64String(MD5.HashData(Encoding.UTF8.GetBytes(text)));

    private static Aes Create()
    {
        // Whoever writes the file by hand ends the line.
        var key = DeviceFile.ReadOrCreate(
            Stage.Running.Host.Folders.Data, KeyFile, MakeKey, static key => key.TrimEnd().Length == KeyLength);
        var cipher = Aes.Create();
        cipher.Key = Encoding.ASCII.GetBytes(key.TrimEnd());
        return cipher;
    }

    private static string MakeKey() =>
        RandomNumberGenerator.GetString("0123456789ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz", KeyLength);
}
