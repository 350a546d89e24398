/*
 * Builds the JSON for two cards from the state of the learning path, which both methods read from
 * ActivityDataManager. CreateLessonCards sorts the completed lessons into the groups of Sections
 * and wraps them in a bookmarks item. CreateSongCards counts the songs that the learned chords
 * unlock and links to them. Each returns an empty sequence when it has nothing to show, so a
 * caller can add the result without a check.
 */
using Modules.Content.Music;
using Tirro.Learn;
using Tirro.Songs;

namespace Tirro.DailyPractice;

/// <summary>Creates the JSON items for two cards of the Practice tab: completed lessons, and songs whose chords the
/// learner knows.</summary>
internal static class LearnedSkillCards
{
    private const int MaxChordsNamed = 6;

    /// <summary>
    /// Kinds are matched against a lesson's "card_type". A completed lesson whose type is missing
    /// here is left out of the card.
    /// </summary>
    private static readonly (string Name, string[] Kinds)[] Sections =
    [
        ("Chords", ["practice", "skill_practice", "skill_quiz"]), ("Strumming", ["strum", "skill_tempotrainer"]),
        ("Songs", ["play"]), ("Jams", ["skill_jam"]),
    ];

    /// <summary>Returns a card with the completed lessons, grouped by what they train, or nothing if there are
    /// none.</summary>
    public static IEnumerable<JsonNode> CreateLessonCards()
    {
        if (ActivityDataManager.Instance is not { ActivityNodes: { } lessons } path)
            return [];
        var (visits, tuning) = (path.ContentVisitData.Value, path.GetTuningType());
        // Lesson numbers are looked up together with their collection, and only lessons for the
        // current tuning count.
        var completed = lessons.Members.Where(lesson =>
            lesson.Value["tuning_type"].AsText == tuning && visits.HasLessonCompleted(
                lesson.Value["collection"].AsText, lesson.Value["lesson_number"].AsInt)).ToArray();
        var sections = JsonNode.Object();
        foreach (var (name, kinds) in Sections)
        {
            // A group without completed lessons is skipped, so the card gets no empty section.
            if (completed.Where(lesson => kinds.Contains(lesson.Value["card_type"].AsText)).ToArray()
                is { Length: > 0 } sectionLessons)
            {
                sections[name] = sectionLessons.Select(static lesson =>
                    new RepeatLessonItem(lesson.Key) { Id = lesson.Key }.ToJson()).ToJsonArray();
            }
        }

        return sections.Count == 0 ? [] :
        [
            new BookmarksItem("rotate", new LinkItem("More", PathProgress.WholePathUrl))
            {
                Id = "known_lessons",
                Content = sections,
            }.ToJson(),
        ];
    }

    /// <summary>Returns a card that leads to the songs, or nothing if there are none.</summary>
    public static IEnumerable<JsonNode> CreateSongCards(IMusicContentService? music)
    {
        // The checks run in order, so songs are looked up only once there is a path, a music
        // service and at least one chord. The last one also binds count, which the title uses.
        if (ActivityDataManager.Instance is not { } path
            || music is null
            || path.GetLearnedChordsForLearningPathProgress().Distinct().ToArray() is not { Length: > 0 } chords
            || path.GetSongsWithUnlockedChords(music).Count is not (var count and > 0))
        {
            return [];
        }

        // Only the text is cut: with eight chords the subtitle names six and ends in " …", while
        // the link still gets all eight.
        var chordNames = string.Join(", ", chords.Take(MaxChordsNamed));
        return
        [
            new SongsYouCanPlayItem
            {
                Id = "songs_you_can_play",
                Title = count == 1 ? "One song with your chords" : $"{count:N0} songs with your chords",
                Subtitle = chords.Length > MaxChordsNamed ? chordNames + " …" : chordNames,
                Link = ChordCollectionRenderer.LinkToSongsWith(chords),
            }.ToJson(),
        ];
    }
}
