using System.Xml.Linq;

namespace Notices;

/// <summary>A package whose files the program is delivered with.</summary>
/// <param name="Licence">What the package itself names, such as "MIT".</param>
internal sealed record Package(string Folder, string Name, string Version, string Licence)
{
    private static readonly string[] Beginnings = ["LICEN", "NOTICE", "THIRD-PARTY", "THIRDPARTY", "COPYING"];

    /// <summary>The texts of the licences in the package, of its own and of what it contains.</summary>
    public IEnumerable<string> OwnTexts => Directory.EnumerateFiles(Folder)
        .Where(static file => Beginnings.Any(
            beginning => Path.GetFileName(file).StartsWith(beginning, StringComparison.OrdinalIgnoreCase)))
        .Order(StringComparer.OrdinalIgnoreCase).Select(File.ReadAllText);

    /// <summary>Returns the package that contains a file.</summary>
    public static Package Of(string file)
    {
        for (var folder = Path.GetDirectoryName(file); folder is not null; folder = Path.GetDirectoryName(folder))
        {
            if (Directory.Exists(folder) && Directory.EnumerateFiles(folder, "*.nuspec").FirstOrDefault() is { } facts)
                return Read(folder, XDocument.Load(facts));
        }

        throw new FormatException($"{file} is delivered, but lies in no package.");
    }

    private static Package Read(string folder, XDocument facts)
    {
        var licence = Find("license");
        return new(folder, Find("id")?.Value ?? "", Find("version")?.Value ?? "",
            licence is null || licence.Attribute("type")?.Value == "file" ? "its own licence" : licence.Value);

        XElement? Find(string name) => facts.Descendants().FirstOrDefault(element => element.Name.LocalName == name);
    }
}
