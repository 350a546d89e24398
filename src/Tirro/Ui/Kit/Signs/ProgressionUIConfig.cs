using Tirro.Model;
using Category = Tirro.Model.ProgressionCategory;

namespace Tirro.UI;

/// <summary>The name, colours and icon of a category in which learners progress.</summary>
public sealed record ProgressionUIConfig(
    string Name, ProgressionCategory Category, string GradientStyleId, string BarColorId, string LevelBgColorId,
    string Icon)
{
    /// <summary>All categories, in the order of the enum.</summary>
    public static IReadOnlyList<ProgressionUIConfig> All { get; } =
    [
        new("Chords", Category.Chords, "chords gradient", "progress/chords-1", "prog-chord-light", "chord-grid"),
        new("Routine", Category.Routine, "routine gradient", "progress/routine-1", "prog-routine-light", "tuner"),
        new("Skill", Category.Skill, "skill gradient", "progress/skills-1", "prog-skill-light", "strumming-hand"),
        new("Songs", Category.Songs, "songs gradient", "progress/songs-1", "prog-song-light", "songs"),
    ];
}
