using System.Globalization;
using Orvo.Core.Utility;

namespace Ostra.Cloud.Firebase;

/// <summary>Creates and compares the versions of a stored state. A version is an increasing number, "_", and a unique
/// id.</summary>
internal static class StateVersion
{
    public static string GetNextSequentialIdentifier(string? previousId) => string.Create(
        CultureInfo.InvariantCulture, $"{SequenceCountFromId(previousId) + 1}_{UniqueIdentifier.Generate()}");

    public static ulong SequenceCountFromId(string? id) =>
        ulong.TryParse(id?.Split('_')[0], NumberStyles.None, CultureInfo.InvariantCulture, out var count) ? count : 0;

    /// <summary>Whether this version was set by hand to make all devices start from it, whatever its number.</summary>
    public static bool IsReset(string? id) => id?.StartsWith("RESET", StringComparison.Ordinal) == true;
}
