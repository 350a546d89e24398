using System.Security.Cryptography;
using System.Text;

namespace Orvo.Core.Extensions;

public static partial class Extensions
{
    private const string Base62 = "0123456789ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz";

    public static string HashMD5(this string input) => ToHex(MD5.HashData(Encoding.UTF8.GetBytes(input)));

    public static string HashSHA1(this string input) => ToHex(SHA1.HashData(Encoding.UTF8.GetBytes(input)));

    public static string HashSHA256(this string input) => ToHex(SHA256.HashData(Encoding.UTF8.GetBytes(input)));

    /// <summary>Returns a hash whose absolute value is below the range, or any value if that is 0.</summary>
    public static int HashModular(this string input, int range)
    {
        var hash = 0;
        foreach (var c in input)
        {
            hash = unchecked(hash * 37 + c);
            if (range != 0)
                hash = range == -1 ? 0 : hash % range;
        }

        return hash;
    }

    /// <summary>Converts an unsigned number to digits and letters. Both the bytes and the digits begin with the least
    /// significant one.</summary>
    public static string ToBase62String(this byte[] data)
    {
        StringBuilder text = new();
        for (var number = new BigInteger(data, isUnsigned: true); !number.IsZero; number /= 62)
            text.Append(Base62[(int)(number % 62)]);
        return text.ToString();
    }

    private static string ToHex(byte[] digest) => Convert.ToHexStringLower(digest);
}
