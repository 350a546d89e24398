using System.Globalization;
using Tirro.Model;

namespace Tirro.Levels;

/// <summary>The XP that a kind of activity earns. If it is listed in two categories, it only earns XP in the
/// first.</summary>
public sealed record ProgressionMetaNode(ProgressionCategory Category, ProgressionSubtype Subtype, int XpEarned);

/// <summary>The rules for XP and levels, from the published configuration.</summary>
public sealed record ProgressionMetaData
{
    private const string UkuleleLevel = "ukulele_level";

    private static readonly Dictionary<string, ProgressionCategory> Categories = new()
    {
        [UkuleleLevel] = ProgressionCategory.UkuleleLevel, ["chords"] = ProgressionCategory.Chords,
        ["routine"] = ProgressionCategory.Routine, ["skill"] = ProgressionCategory.Skill,
        ["songs"] = ProgressionCategory.Songs,
    };

    public float Version { get; init; }

    /// <summary>The most XP that a learner should earn in a day. It isn't enforced.</summary>
    public int MaxXpPerDay { get; init; }

    /// <summary>Whether the learner claims stars with a click. Otherwise each new level is claimed at once.</summary>
    public bool UseXpClaiming { get; init; }

    public required ProgressionScaling UkuleleLevelScaling { get; init; }

    public IReadOnlyList<ProgressionScaling> CategoryScaling { get; init; } = [];

    public IReadOnlyList<ProgressionMetaNode> Nodes { get; init; } = [];

    /// <summary>The texts for milestone levels.</summary>
    public IReadOnlyDictionary<(ProgressionCategory Category, int Level), string> MilestoneData { get; init; } =
        new Dictionary<(ProgressionCategory, int), string>();

    /// <summary>Returns the rule for a kind of activity, or null if it earns nothing.</summary>
    public ProgressionMetaNode? FindNode(ProgressionSubtype subtype) =>
        Nodes.FirstOrDefault(node => node.Subtype == subtype) is { Category: not ProgressionCategory.UkuleleLevel } node
            ? node : null;

    /// <exception cref="FormatException">A category is unknown, or the scaling of the Ukelevel is missing.</exception>
    public static ProgressionMetaData Read(JsonNode json)
    {
        var scalings = json["scaling"].Members.Select(static entry => CreateScaling(entry.Key, entry.Value)).ToArray();
        return new()
        {
            Version = json["version"].AsFloat, MaxXpPerDay = json["settings"]["max_xp_per_day"].AsInt,
            UseXpClaiming = json["settings"]["use_xp_claiming"].AsBool,
            UkuleleLevelScaling =
                scalings.LastOrDefault(static scaling => scaling.Category == ProgressionCategory.UkuleleLevel)
                ?? throw new FormatException($"The scaling of \"{UkuleleLevel}\" is missing."),
            CategoryScaling = [.. scalings.Where(static s => s.Category != ProgressionCategory.UkuleleLevel)],
            Nodes =
                [.. json["categories"].Members.SelectMany(static entry => LoadCategoryData(entry.Key, entry.Value))],
            // Texts for unknown categories are skipped, unlike unknown categories in the rules themselves.
            MilestoneData = json["milestone_data"].Members.Where(static entry => Categories.ContainsKey(entry.Key))
                .SelectMany(static entry => entry.Value.Members.Select(text =>
                    (Level: (GetCategory(entry.Key), int.Parse(text.Key, CultureInfo.InvariantCulture)), text.Value)))
                .ToDictionary(static entry => entry.Level, static entry => entry.Value.AsText),
        };
    }

    public static ProgressionCategory GetCategory(string key) =>
        Categories.TryGetValue(key, out var category) ? category
            : throw new FormatException($"There is no category \"{key}\".");

    /// <summary>Converts "chord_practice" to "ChordPractice".</summary>
    public static string GetEnum(string key) =>
        string.Concat(key.Split('_').Select(CultureInfo.InvariantCulture.TextInfo.ToTitleCase));

    private static ProgressionScaling CreateScaling(string key, JsonNode json) => new(
        GetCategory(key), json["min_increment"].AsInt, json["max_increment"].AsInt, json["level_base_xp"].AsInt,
        json["start_level"].AsInt);

    /// <summary>Reads the rules of a category. Activities that this version doesn't know are skipped.</summary>
    private static IEnumerable<ProgressionMetaNode> LoadCategoryData(string category, JsonNode json)
    {
        foreach (var (key, node) in json.Members)
        {
            if (Enum.TryParse(GetEnum(key), out ProgressionSubtype subtype))
                yield return new(GetCategory(category), subtype, node["experience_amount"].AsInt);
        }
    }
}
