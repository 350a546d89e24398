namespace Tirro.Learning;

/// <summary>How the kinds of lessons look: icon, ground, and the icon's colour.</summary>
internal static class LessonStyle
{
    private const string White = "white/default";

    /// <summary>Of the lesson that has this address on the path. Elsewhere there are only videos.</summary>
    public static (string Icon, string Ground, string Colour) ForAddress(string address)
    {
        var lesson = ActivityDataManager.Instance?.GetNodeWithKey(Url.Parse(address).Path) ?? JsonNode.Missing;
        return ForKind(lesson["card_type"].AsText, lesson["link"].AsText);
    }

    /// <summary>Some kinds are told apart by where they lead.</summary>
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
