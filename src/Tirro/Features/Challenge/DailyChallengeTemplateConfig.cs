/*
 * Holds the fixed lists of bronze, silver and gold objectives, and maps objectives and tiers to
 * what the pages show for them. CreateTemplates turns the tuples of a tier into templates that
 * share one XP reward. GetShortcutTypesForChallengeTypes sends its objectives through
 * GetShortcutTypeForChallengeType and fills the gaps that duplicates leave from FallbackShortcuts.
 * Both lookups by enum end in LogAndReturn, so an unknown value gives a logged error and a usable
 * default instead of an exception.
 */
using Tirro.Model;
using static Tirro.Model.ChallengeType;
using static Tirro.Model.ShortcutType;
using Category = Tirro.Model.ChallengeCategory;

namespace Tirro.Challenge;

/// <summary>The objectives that can be chosen for each tier, and the pages where the learner works at them.</summary>
public static class DailyChallengeTemplateConfig
{
    /// <summary>
    /// Targets of the time objectives are in seconds: five minutes is 5 * 60 = 300.
    /// </summary>
    private const int SecondsPerMinute = 60;
    /// <summary>
    /// Both the number of objectives expected and the number of pages returned, so a change affects
    /// the check and the result alike. The logged message spells out its 3 separately.
    /// </summary>
    private const int MaxShortcuts = 3;

    /// <summary>
    /// The order is the priority, since gaps are filled from the front. The entries are all
    /// different and there are more than MaxShortcuts of them, so three pages come out whatever the
    /// objectives are.
    /// </summary>
    private static readonly ShortcutType[] FallbackShortcuts =
        [LearningPath, SongsLibrary, TodaysPractice, ChordPracticeCollection, StrummingPracticeCollection,
            ShortcutType.Tuner, SongCollection];

    /// <summary>
    /// The last number of a tuple is the target in the unit of its type: a count for songs, lessons
    /// and practices, points for EarnXP. The 10 in front is the reward for each template of the
    /// tier.
    /// </summary>
    public static IReadOnlyList<ChallengeTemplate> BronzeTemplates { get; } = CreateTemplates(10,
        ("Tune your ukulele", "Tune your ukulele before you play.", TuneUkulele, Category.Routine, 1),
        ("Play a song to its end", "Play any song to its end.", PlaySongs, Category.Songs, 1),
        ("Finish your next lesson", "Finish your next lesson.", CompleteNextLessons, Category.Skill, 1),
        ("Finish a chord practice", "Finish a chord practice.", CompleteChordPractices, Category.Chords, 1),
        ("Finish a strumming practice", "Finish a strumming practice.", CompleteStrummingPractices, Category.Skill, 1),
        ("Earn 30 XP", "Earn 30 XP, wherever you like.", EarnXP, Category.UkuleleLevel, 30));

    public static IReadOnlyList<ChallengeTemplate> SilverTemplates { get; } = CreateTemplates(20,
        ("Play two songs to their end", "Play two songs to their end.", PlaySongs, Category.Songs, 2),
        ("Play a featured song", "Play one of the featured songs to its end.", PlaySongFromFeaturedCollection,
            Category.Songs, 1),
        ("Finish your next two lessons", "Finish your next two lessons.", CompleteNextLessons, Category.Skill, 2),
        ("Finish a chord quiz", "Finish a chord quiz.", CompleteQuizzes, Category.Chords, 1),
        ("Learn for five minutes", "Spend five minutes in your lessons.", SpendTimeLearning, Category.Routine,
            5 * SecondsPerMinute),
        ("Practise strumming for 5 min", "Practise strumming patterns for five minutes.", SpendTimeStrumming,
            Category.Skill, 5 * SecondsPerMinute),
        ("Jam with a band", "Jam with one of the bands.", JamAlongToJamTrack, Category.Skill, 1));

    /// <summary>
    /// Types recur across tiers with higher targets, such as PlaySongs with 1, 2 and 3 songs or
    /// EarnXP with 30 and 100 points, so a type alone doesn't identify a template.
    /// </summary>
    public static IReadOnlyList<ChallengeTemplate> GoldTemplates { get; } = CreateTemplates(30,
        ("Give a song three stars", "Give yourself three stars for a song.", FinishSongWithFullStars, Category.Songs,
            1),
        ("Finish today's practice", "Finish every task of your daily practice.", CompletePracticeSession,
            Category.Routine, 1),
        ("Play three songs to the end", "Play three songs to their end.", PlaySongs, Category.Songs, 3),
        ("Earn 100 XP", "Earn 100 XP, wherever you like.", EarnXP, Category.UkuleleLevel, 100),
        ("Finish two chord practices", "Finish two chord practices.", CompleteChordPractices, Category.Chords, 2),
        ("Learn for ten minutes", "Spend ten minutes in your lessons.", SpendTimeLearning, Category.Routine,
            10 * SecondsPerMinute));

    /// <summary>Returns the page that suits an objective.</summary>
    public static ShortcutType GetShortcutTypeForChallengeType(ChallengeType type) => type switch
    {
        CompleteNextLessons or EarnXP or SpendTimeLearning => LearningPath,
        CompleteChordPractices or GainLevelInChords => ChordPracticeCollection,
        CompleteStrummingPractices or SpendTimeStrumming or GainLevelInSkills => StrummingPracticeCollection,
        CompleteQuizzes => ShortcutType.Quiz,
        JamAlongToJamTrack => ShortcutType.Jam,
        TuneUkulele or GainLevelInRoutine => ShortcutType.Tuner,
        PlaySongs or FinishSongWithFullStars or GainLevelInSongs => SongsLibrary,
        CompletePracticeSession => TodaysPractice,
        PlaySongFromFeaturedCollection => SongCollection,
        _ => LogAndReturn(LearningPath, $"No shortcut type mapping found for challenge type: {type}"),
    };

    /// <summary>Returns three different pages for three objectives, even if several objectives suit the same
    /// page.</summary>
    public static List<ShortcutType> GetShortcutTypesForChallengeTypes(IReadOnlyList<ChallengeType> challengeTypes)
    {
        // A wrong count is logged, not thrown. The emptied list then yields the first three
        // fallbacks: LearningPath, SongsLibrary and TodaysPractice.
        if (challengeTypes.Count != MaxShortcuts)
        {
            Log.Error("GetShortcutTypesForChallengeTypes requires exactly 3 challenge types");
            challengeTypes = [];
        }

        // PlaySongs, EarnXP and FinishSongWithFullStars give SongsLibrary, LearningPath and
        // SongsLibrary again. Distinct drops the repeat and the two fallbacks already present, so
        // TodaysPractice becomes the third page. The objectives come before the fallbacks so that
        // their own pages win.
        return
        [
            .. challengeTypes.Select(GetShortcutTypeForChallengeType).Concat(FallbackShortcuts).Distinct()
                .Take(MaxShortcuts),
        ];
    }

    /// <summary>Returns the picture of a tier's chest, which is open once its reward is claimed.</summary>
    public static SceneObject GetChestSpriteForTier(ChallengeTier tier, bool isClaimed, RectNode rect) =>
        ChestPicture.Build(rect, isClaimed, metal: tier switch
        {
            ChallengeTier.Gold => "chest-gold",
            ChallengeTier.Silver => "chest-silver",
            ChallengeTier.Bronze => "chest-bronze",
            _ => LogAndReturn(
                "chest-bronze",
                "No sprite found in GetChestSpriteForTier at DailyChallengeTemplateConfig.. using default"),
        });

    /// <summary>Logs an unknown value, which another version may have stored, and returns the fallback.</summary>
    private static T LogAndReturn<T>(T fallback, string message)
    {
        // Reached only from the default arm of a switch, so known values log nothing.
        Log.Error(message);
        return fallback;
    }

    /// <summary>
    /// The reward is a parameter because it belongs to the tier and not to the single objective;
    /// its type is XP throughout.
    /// </summary>
    private static ChallengeTemplate[] CreateTemplates(
        int reward, params IEnumerable<(string Title, string Description, ChallengeType Type, Category Category,
            int Target)> templates) =>
        [.. templates.Select(t =>
            new ChallengeTemplate(t.Title, t.Description, t.Type, t.Category, t.Target, RewardType.Xp, reward))];
}
