/*
 * Checks the structure of the sources in three ways: the uses between types against Layers,
 * namespaces against folders, and project references against Projects. The types come from the
 * compiled application, each with the path of its source file. FolderOf turns that path into a
 * folder and LayerOf into an index in Layers, where 0 is the top and a greater number lies lower.
 * The sources must exist at those paths, as they are read for constants and namespaces. AssertNone
 * gathers all faults into one message.
 */
using System.Text.RegularExpressions;
using System.Xml.Linq;

namespace Tirro.Tests;

/// <summary>Checks that folders and projects only use those below them, so that a change can only affect those
/// above.</summary>
public sealed partial class DependencyTests
{
    /// <summary>
    /// What follows Home in a path is the path within the application, with forward slashes.
    /// Feature is both a prefix and the name of the layer for features without a line of their own.
    /// </summary>
    private const string Home = "/src/Tirro/", Feature = "Features/";

    /// <summary>The folders of the application from top to bottom, with "." for the files beside them. Each may only
    /// use those below it, and folders in one line don't use one another. A feature without a line belongs to
    /// "Features/".</summary>
    private static readonly string[][] Layers =
    [
        ["."],
        ["Rehearsal"],
        [Feature],
        ["Features/Developer"],
        ["Features/Onboarding"],
        ["Features/Settings"],
        ["Features/Accounts"],
        ["Features/EarTraining"],
        ["Features/PlayAlong"],
        ["Features/Practice"],
        ["Features/Tuner"],
        ["Features/VideoLessons"],
        ["Features/Home"],
        ["Features/Levels/Profile"],
        ["Features/Levels/Diplomas"],
        ["Features/DailyPractice", "Features/Challenge"],
        ["Features/Learn"],
        ["Features/Levels", "Features/Streak"],
        ["Features/Shop"],
        ["Features/Songs"],
        ["Shell"],
        ["Splash"],
        ["Configuration"],
        ["Cloud"],
        ["Ui"],
        ["Audio"],
        ["Model"],
        ["Music"],
    ];

    /// <summary>Folders with a namespace that is named after another one.</summary>
    private static readonly HashSet<(string Folder, string Namespace)> OtherNamespaces =
    [
        ("Audio/Melody", "EarTraining"),
        ("Features/Developer", "UI"),
        ("Features/Shop", "Shopify"),
    ];

    /// <summary>The projects that each project may use.</summary>
    private static readonly Dictionary<string, string[]> Projects = new()
    {
        ["Spare"] = ["Tirro", "EarCourse", "Orvo", "Engine", "Backend", "Cairnel", "Core"],
        ["Tirro"] = ["EarCourse", "Orvo", "Engine", "Backend", "Cairnel", "Core"],
        ["CloudServer"] = ["Backend", "Core"],
        ["EarCourse"] = ["Orvo", "Engine", "Core"],
        ["Orvo"] = ["Engine", "Backend", "Core"],
        ["Engine"] = ["Core"],
        ["Backend"] = ["Core"],
        ["Cairnel"] = ["Core"],
        ["Core"] = [],
        ["Core.Generators"] = [],
    };

    /// <summary>
    /// Read once and shared by all tests. FindUsesOfConstants adds to the uses of these types, and
    /// as they form a set, a repetition would do no harm.
    /// </summary>
    private static readonly IReadOnlyCollection<CompiledType> Types =
        CompiledUses.Of(typeof(Startup).Assembly.Location);

    [Fact]
    public void AFolderUsesOnlyTheLayersBelowIt()
    {
        // Has to come before the check of the uses: a type without a layer has the index -1, and
        // as a layer in the list is never that low, its uses would pass unnoticed.
        AssertNone(Types.Where(static type => LayerOf(type) < 0)
            .Select(static type =>
                $"{type.File}: its folder stands on no floor of {nameof(DependencyTests)}.{nameof(Layers)}"));
        FindUsesOfConstants();
        // Types of one folder may use each other. The <= also forbids uses within one layer, so
        // Features/Levels can't use Features/Streak, nor can two features that both fall under
        // "Features/".
        AssertNone(
            from type in Types
            from used in type.Uses
            let folder = FolderOf(type)
            let other = FolderOf(used)
            where other != folder && LayerOf(used) <= LayerOf(type)
            select $"{type.File}: {type.Name} uses {used.Name} of {other}, which doesn't lie below {folder} in "
                + $"{nameof(DependencyTests)}.{nameof(Layers)}");
    }

    [Fact]
    public void ANamespaceNamesTheFolderOfItsFiles()
    {
        // Files directly in the namespace Tirro don't match the pattern and give an empty group,
        // so they are left out.
        var files = Types.Select(static type => type.File).Distinct()
            .Select(static file => (
                Path: file[(file.IndexOf(Home, StringComparison.Ordinal) + Home.Length)..],
                Namespace: OwnNamespace().Match(File.ReadAllText(file)).Groups[1].Value))
            .Where(static file => file.Namespace.Length > 0).ToList();
        // If the pattern matched nothing, the check below would pass without looking at any file.
        Assert.NotEmpty(files);
        // The last part of the path is the file name and doesn't count. Case is ignored, and
        // Features/Shop may use Shopify because OtherNamespaces lists that pair.
        AssertNone(
            from file in files
            where !file.Path.Split('/')[..^1].Contains(file.Namespace, StringComparer.OrdinalIgnoreCase)
                && !OtherNamespaces.Any(other => other.Namespace == file.Namespace
                    && file.Path.StartsWith(other.Folder + "/", StringComparison.Ordinal))
            select $"{file.Path} has the namespace Tirro.{file.Namespace}, but doesn't lie in a folder of that name");
    }

    [Fact]
    public void AProjectReferencesOnlyTheProjectsBelowIt()
    {
        var file = Types.First().File;
        // Cuts the path behind "/src": "/a/src/Tirro/Ui/B.cs" becomes "/a/src", the folder that
        // holds all projects.
        var folder = file[..(file.IndexOf(Home, StringComparison.Ordinal) + "/src".Length)];
        var projects = Directory.GetDirectories(folder)
            .SelectMany(static project => Directory.GetFiles(project, "*.csproj")).ToArray();
        // Fails for a project without an entry and for an entry without a project. The lookup in
        // Projects below therefore finds each project.
        Assert.Equal(Projects.Keys.Order(), projects.Select(Path.GetFileNameWithoutExtension).Order());
        // References that don't pass on their assembly are exempt, as the project can't use types
        // through them.
        AssertNone(
            from project in projects
            from reference in XDocument.Load(project).Descendants("ProjectReference")
            where reference.Attribute("ReferenceOutputAssembly")?.Value != "false"
            let used = Path.GetFileNameWithoutExtension(reference.Attribute("Include")!.Value)
            where !Projects[Path.GetFileNameWithoutExtension(project)].Contains(used)
            select $"{project} uses {used}");
    }

    private static void AssertNone(IEnumerable<string> faults)
    {
        var all = string.Join('\n', faults);
        Assert.True(all.Length == 0, all);
    }

    /// <summary>Adds the uses of constants, which only exist in the sources. If several types have the same name, the
    /// lowest one is assumed.</summary>
    private static void FindUsesOfConstants()
    {
        var owners = Types.SelectMany(static type => type.Constants.Select(name => (name, type)))
            .ToLookup(static constant => constant.name, static constant => constant.type);
        // One type stands for all those of its file and receives the constants used anywhere in
        // it. That is enough, because the layer depends on the file alone.
        foreach (var type in Types.DistinctBy(static type => type.File))
        {
            // A name that belongs to no constant gives an empty group, for which MaxBy returns
            // null and OfType drops it. The greatest index is the lowest layer.
            type.Uses.UnionWith(Member().Matches(File.ReadAllText(type.File))
                .Select(member => owners[member.Groups[1].Value].MaxBy(LayerOf)).OfType<CompiledType>());
        }
    }

    /// <summary>
    /// Returns -1 for a folder that no layer covers. An unlisted feature such as "Features/Example"
    /// gets the index of "Features/", which is 2.
    /// </summary>
    private static int LayerOf(CompiledType type)
    {
        var folder = FolderOf(type);
        var layer = Array.FindIndex(Layers, layer => layer.Contains(folder));
        return layer < 0 && folder?.StartsWith(Feature, StringComparison.Ordinal) == true
            ? Array.FindIndex(Layers, static layer => layer.Contains(Feature)) : layer;
    }

    /// <summary>
    /// Returns null for a file that lies in no known folder, also for one directly in Features,
    /// since the pattern at the end asks for a folder below it.
    /// </summary>
    private static string? FolderOf(CompiledType type)
    {
        var file = type.File[(type.File.IndexOf(Home, StringComparison.Ordinal) + Home.Length)..];
        // The first match wins, so Features/Levels/Profile must stand before Features/Levels in
        // Layers, or its files would count as part of the latter. The entry "Features/" never
        // matches here, because another slash is added to it.
        return !file.Contains('/') ? "." : Layers.SelectMany(static floor => floor)
            .FirstOrDefault(folder => file.StartsWith(folder + "/", StringComparison.Ordinal))
            ?? (file.Split('/') is ["Features", var feature, _, ..] ? Feature + feature : null);
    }

    /// <summary>
    /// Takes only a namespace with exactly one name after Tirro, as the semicolon has to follow it.
    /// </summary>
    [GeneratedRegex(@"^namespace Tirro\.(\w+);", RegexOptions.Multiline)]
    private static partial Regex OwnNamespace();

    /// <summary>
    /// The lookahead captures without consuming, so overlapping pairs are found too: "A.B.C" gives
    /// "A.B" and "B.C".
    /// </summary>
    [GeneratedRegex(@"\b(?=([A-Z]\w*\.[A-Z]\w*))")]
    private static partial Regex Member();
}
