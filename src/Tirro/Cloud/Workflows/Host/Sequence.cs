using System.Globalization;
using Orvo.Core.Utility;

namespace Ostra.Cloud.Firebase;

/// <summary>Versions of a stored state: a number that grows, "_", and what makes each the only one of its
/// kind.</summary>
internal static class Sequence
{
    public static string GetNextSequentialIdentifier(string? previousId) => string.Create(
        CultureInfo.InvariantCulture, $"{SequenceCountFromId(previousId) + 1}_{UniqueIdentifier.Generate()}");

    public static ulong SequenceCountFromId(string? id) =>
        ulong.TryParse(id?.Split('_')[0], NumberStyles.None, CultureInfo.InvariantCulture, out var count) ? count : 0;

    /// <summary>Somebody wants everybody to begin from this state, whatever it counts.</summary>
    public static bool IsReset(string? id) => id?.StartsWith("RESET", StringComparison.Ordinal) == true;
}
