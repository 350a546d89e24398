/*
 * Builds the notice by finding a licence text for each package and grouping packages whose texts
 * are equal, so that a shared text appears once below all their names. Packages are sorted by name
 * before grouping, which puts each group at the place of its first name. A package without a
 * usable text stops the whole run with an exception.
 */
using System.Text;

namespace Notices;

/// <summary>Writes the file with the licences of all packages that a copy of the program contains.</summary>
internal static class Notice
{
    private static readonly string Line = new('=', 78);

    public static string Write(IEnumerable<Package> packages, IReadOnlyCollection<KeptText> kept)
    {
        StringBuilder notice = new("Tirro contains the work of others. These are their names and their licences.\n");
        // Many packages of one maker bring the same text.
        foreach (var same in packages.OrderBy(static package => package.Name, StringComparer.OrdinalIgnoreCase)
            .GroupBy(package => TextOf(package, kept)))
        {
            notice.Append('\n').Append(Line).Append('\n');
            foreach (var package in same)
                notice.Append($"{package.Name} {package.Version} ({package.Licence})\n");
            notice.Append(Line).Append("\n\n").Append(same.Key).Append('\n');
        }

        return notice.ToString();
    }

    private static string TextOf(Package package, IReadOnlyCollection<KeptText> kept)
    {
        // Texts that the package brings win over kept ones; the kept ones are only searched if
        // nothing is left here after cleaning.
        var own = string.Join("\n\n", package.OwnTexts.Select(Clean));
        if (own.Length > 0)
            return own;
        var text = kept.FirstOrDefault(text => text.Packages.Contains(package.Name)) ?? throw new FormatException(
            $"The package {package.Name} {package.Version} is delivered and brings no text of its licence "
            + $"({package.Licence}). tools/Notices/README.md says what to do.");
        // The names have to match exactly, so a package that changes its licence can't silently
        // keep the old text.
        return text.Licence == package.Licence
            ? Clean(text.Text)
            : throw new FormatException(
                $"The package {package.Name} {package.Version} now names the licence {package.Licence}, but the text "
                + $"in tools/Notices/Texts is for {text.Licence}.");
    }

    /// <summary>
    /// Cleaned texts serve as the keys of the groups: without this, a different line ending or a
    /// final line break would print the same licence twice.
    /// </summary>
    private static string Clean(string text) => text.ReplaceLineEndings("\n").Trim('\n', '\uFEFF');
}
