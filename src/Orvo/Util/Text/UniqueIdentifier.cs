using System.Security.Cryptography;
using Orvo.Core.Extensions;

namespace Orvo.Core.Utility;

public static class UniqueIdentifier
{
    /// <summary>Returns 1 to 11 letters and digits from 8 secure random bytes.</summary>
    public static string Generate() => RandomNumberGenerator.GetBytes(8).ToBase62String();
}
