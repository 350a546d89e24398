using System.Globalization;
using System.Text.RegularExpressions;

namespace Tirro.Songs;

/// <summary>Finds names for new playlists that no other playlist has.</summary>
internal static partial class PlaylistNames
{
    /// <summary>Matches the number at the end of a name. More than three digits are a year.</summary>
    [GeneratedRegex(@"\s+([0-9]{1,3})$")]
    private static partial Regex Number { get; }

    /// <summary>Adds a number until the name is unique: "Mix 2" if there is a "Mix".</summary>
    public static string GenerateUniqueName(string newName, IReadOnlyCollection<string> reservedNames)
    {
        while (reservedNames.Contains(newName))
        {
            newName = Number.Match(newName) is { Success: true } end
                ? $"{newName[..end.Index]} {int.Parse(end.Groups[1].ValueSpan, CultureInfo.InvariantCulture) + 1}"
                : newName + " 2";
        }

        return newName;
    }
}
