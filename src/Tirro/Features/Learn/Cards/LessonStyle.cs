namespace Tirro.Learn;

/// <summary>The icon, background and icon colour for each kind of lesson.</summary>
internal static class LessonStyle
{
    private const string White = "white/default";

    /// <summary>Returns the style of the lesson with this URL. If there is none on the path, it is the style of a
    /// video.</summary>
    public static (string Icon, string Ground, string Colour) ForUrl(string url)
    {
        var lesson = ActivityDataManager.Instance?.GetNodeWithKey(Url.Parse(url).Path) ?? JsonNode.Missing;
        return ForKind(lesson["card_type"].AsText, lesson["link"].AsText);
    }

    /// <summary>Returns the style of a kind of lesson. For some kinds it also depends on the link.</summary>
    public static (string Icon, string Ground, string Colour) ForKind(string kind, string link = "") => kind switch
    {
        "progression_skill" when link.Contains("practice/jam") || link.Contains("practice/loops") =>
            ("jam", "progress/skills-1", White),
        "progression_noxp" => ("learn", "surface-attention", "text-primary"),
        "practice" => ("chord-grid", "coral/300", White),
        "strum" => ("strumming-hand", "progress/strum-1", White),
        "play" or "progression_songs" => ("songs", "progress/songs-1", White),
        "tune" or "progression_routine" => ("tuner", "progress/routine-1", White),
        "skill_practice" => ("clock", "progress/chords-1", White),
        "progression_chords" => ("chord-grid", "progress/chords-1", White),
        "skill_quiz" => ("quiz", "progress/chords-1", White),
        "skill_tempotrainer" => ("tempo", "progress/skills-1", White),
        "skill_strum" or "progression_skill" => ("strumming-hand", "progress/skills-1", White),
        "skill_jam" => ("jam", "progress/skills-1", White),
        "video_2" => ("video", "blue/400", White),
        "video_3" => ("video", "lesson-video-unit3", "text-primary"),
        _ => ("video", "coral/200", "text-primary"),
    };
}
