/*
 * Reads every .txt file of a folder into a record, taking package names and licence from its first
 * two lines and the text from the rest.
 */
namespace Notices;

/// <summary>The text of a licence, for packages that don't contain it.</summary>
internal sealed record KeptText(string[] Packages, string Licence, string Text)
{
    public static KeptText[] ReadAll(string folder) =>
        [.. Directory.EnumerateFiles(folder, "*.txt").Select(static file => Read(file, File.ReadAllText(file)))];

    /// <summary>
    /// The limit of 3 keeps the line breaks within the licence text. Names are separated by a comma
    /// and a space, as in "packages: A, B".
    /// </summary>
    private static KeptText Read(string file, string text) =>
        text.ReplaceLineEndings("\n").Split('\n', 3) is [['p', ..] packages, ['l', ..] licence, var rest]
        && packages.Split(": ") is ["packages", var names] && licence.Split(": ") is ["licence", var name]
            ? new(names.Split(", "), name, rest)
            : throw new FormatException($"{file} has to begin with \"packages: …\" and \"licence: …\".");
}
