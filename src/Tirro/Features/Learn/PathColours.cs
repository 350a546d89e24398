namespace Tirro.Learn;

/// <summary>The colours of the path. They depend on the type of a card, or on the unit that it belongs to.</summary>
internal static class PathColours
{
    /// <summary>The short names of the units by the names that the pages' JSON files use. The names of their colours
    /// end with the short names.</summary>
    private static readonly Dictionary<string, string> Units = new()
    {
        ["basics"] = "basics", ["core_skills"] = "coreskills", ["strum_mastery"] = "strummastery",
        ["chord_explorer"] = "chordexplorer", ["fingerstyle_flow"] = "fingerstyle", ["freestyle_uke"] = "freestyle",
        ["melody_magic"] = "melody", ["baritone_basics"] = "baritone",
    };

    private static readonly HashSet<string> ShortNames = [.. Units.Values];

    /// <summary>Returns the colour of the line between a card and the next.</summary>
    public static Colour LineColour(string type) =>
        Theme.Colour(ShortUnitName(type) is { } unit ? "border-" + unit : TokenFor(type) ?? "coral/200");

    /// <summary>Returns the colour of the page's background behind a card.</summary>
    public static Colour BackgroundColour(string type) =>
        Theme.Colour(ShortUnitName(type) is { } unit ? "surface-" + unit : TokenFor(type) ?? "surface-white");

    /// <summary>Returns the short name of a unit, or null if it is unknown.</summary>
    public static string? ShortUnitName(string name) =>
        Units.TryGetValue(name, out var unit) ? unit : ShortNames.Contains(name) ? name : null;

    private static string? TokenFor(string type) => type switch
    {
        "practice" or "tune" or "strum" => "coral/300",
        "video" or "learn_module_1" => "coral/200",
        "video_2" => "blue/400",
        "video_3" or "learn_module_3" => "lesson-video-unit3",
        "play" or "learn_module_2" => "blue/100",
        "skill_jam" => "lesson-jam",
        "skill_quiz" or "practice_session_card" => "blue/light",
        "skill_tempotrainer" => "coral/pink",
        "learn_module_locked" => "path-dots",
        "progression_chords" => "progress/chords-1",
        "progression_routine" => "progress/routine-1",
        "progression_skill" => "progress/skills-1",
        "progression_songs" => "progress/songs-1",
        "progression_noxp" => "surface-attention",
        "start" or "end" => "accent1",
        _ => null,
    };
}
