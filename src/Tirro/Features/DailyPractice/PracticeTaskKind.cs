/*
 * Maps the card type of a task to its look through one fixed table. Of returns a shared entry of
 * that table, and the category of the entry then selects the gradient from the progression
 * settings.
 */
using Tirro.UI;
using Category = Tirro.Model.ProgressionCategory;

namespace Tirro.DailyPractice;

/// <summary>How a kind of daily task looks: its category, icon and label. The kind depends on the card type, and if
/// that isn't enough, on the link.</summary>
internal sealed record PracticeTaskKind(Category Category, string Icon, string Label)
{
    /// <summary>
    /// Of looks up strum, skill_jam and practice directly, so it would throw without these entries.
    /// </summary>
    private static readonly Dictionary<string, PracticeTaskKind> Kinds = new()
    {
        ["skill_quiz"] = new(Category.Chords, "quiz", "Quiz"),
        ["skill_tempotrainer"] = new(Category.Skill, "tempo", "Tempo"),
        ["skill_strum"] = new(Category.Skill, "strumming-hand", "Strum"),
        ["strum"] = new(Category.Skill, "strumming-hand", "Strum"),
        ["skill_jam"] = new(Category.Skill, "jam", "Jam"),
        ["skill_practice"] = new(Category.Chords, "clock", "Minute"),
        ["progression_chords"] = new(Category.Chords, "chord-grid", "Chord"),
        ["progression_songs"] = new(Category.Songs, "songs", "Song"),
        ["progression_routine"] = new(Category.Routine, "tuner", "Tune"),
        ["play"] = new(Category.Songs, "songs", "Song"),
        ["tune"] = new(Category.Routine, "tuner", "Tune"),
        ["video"] = new(Category.Routine, "video", "Video"),
        ["practice"] = new(Category.Chords, "chord-grid", "Chord"),
    };

    /// <summary>
    /// Throws if no configuration has this category.
    /// </summary>
    public string Gradient => ProgressionUIConfig.All.First(config => config.Category == Category).GradientStyleId;

    /// <summary>
    /// The type progression_skill has no entry of its own: a link with practice/strum gives Strum,
    /// any other gives Jam. An unknown type looks like practice, with the label Chord.
    /// </summary>
    public static PracticeTaskKind Of(string cardType, string link) =>
        cardType == "progression_skill" ? Kinds[link.Contains("practice/strum") ? "strum" : "skill_jam"]
            : Kinds.GetValueOrDefault(cardType, Kinds["practice"]);
}
