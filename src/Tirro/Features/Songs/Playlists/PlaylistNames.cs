using System.Globalization;
using System.Text.RegularExpressions;

namespace Tirro.Songs;

/// <summary>Finds names for new playlists that no other playlist has.</summary>
internal static partial class PlaylistNames
{
    [GeneratedRegex(@"\s+(\d+)$")]
    private static partial Regex Number { get; }

    /// <summary>Adds a number until the name is unique: "Mix 2" if there is a "Mix".</summary>
    public static string GenerateUniqueName(string newName, IReadOnlyCollection<string> reservedNames)
    {
        while (reservedNames.Contains(newName))
        {
            newName = Number.Match(newName) is { Success: true } end &&
                int.TryParse(end.Groups[1].ValueSpan, CultureInfo.InvariantCulture, out var number) &&
                number < int.MaxValue
                    ? $"{newName[..end.Index]} {number + 1}"
                    : newName + " 2";
        }

        return newName;
    }
}
