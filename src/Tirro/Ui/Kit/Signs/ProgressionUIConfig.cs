using Tirro.Model;
using Category = Tirro.Model.ProgressionCategory;

namespace Tirro.Learning;

/// <summary>How a category looks. Colours, gradients and icons are named in the application's style.</summary>
public sealed record ProgressionUIConfig(
    string Name, ProgressionCategory Category, string GradientStyleId, string BarColorId, string LevelBgColorId,
    string Icon)
{
    /// <summary>In the order of their categories.</summary>
    public static IReadOnlyList<ProgressionUIConfig> All { get; } =
    [
        new("Chords", Category.Chords, "chords gradient", "progress/chords-1", "prog-chord-light", "chord-grid"),
        new("Routine", Category.Routine, "routine gradient", "progress/routine-1", "prog-routine-light", "tuner"),
        new("Skill", Category.Skill, "skill gradient", "progress/skills-1", "prog-skill-light", "strumming-hand"),
        new("Songs", Category.Songs, "songs gradient", "progress/songs-1", "prog-song-light", "songs"),
    ];
}
