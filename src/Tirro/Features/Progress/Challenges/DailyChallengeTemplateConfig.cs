/*
 * Holds the challenges that a bronze, silver or gold chest can ask for, and maps each kind of
 * challenge to the place where it is done. Tier turns the rows of a table into templates that
 * share one reward. GetShortcutTypesForChallengeTypes builds on the mapping for single kinds and
 * fills up with other places until it has three. Values without a mapping are logged and replaced
 * by a usual one, so callers get an answer in any case.
 */
using Tirro.Model;
using static Tirro.Model.ChallengeType;
using static Tirro.Model.ShortcutType;
using Category = Tirro.Model.ChallengeCategory;

namespace Tirro.Learning;

/// What the chests of a day may ask for, and where the learner finds it.
public static class DailyChallengeTemplateConfig
{
    /// <summary>
    /// Targets of time are in seconds, so five minutes make 5 * 60 = 300.
    /// </summary>
    private const int Minute = 60;
    /// <summary>
    /// Both the number of kinds expected and the number of shortcuts returned.
    /// </summary>
    private const int MostShortcuts = 3;

    /// <summary>
    /// Fills the gaps in this order, so the first entries are used most readily. It needs at least
    /// three different places, or the promise of three shortcuts would fail when no kinds are
    /// given.
    /// </summary>
    private static readonly ShortcutType[] Others =
        [LearningPath, SongsLibrary, TodaysPractice, ChordPracticeCollection, StrummingPracticeCollection,
            ShortcutType.Tuner, SongCollection];

    /// <summary>
    /// The first argument is the XP for any chest of this tier. The last number of a row is the
    /// target, in the unit in which progress of that kind is reported: one song, but 30 points.
    /// Title and description repeat the target in words, so change them together.
    /// </summary>
    public static IReadOnlyList<ChallengeTemplate> BronzeTemplates { get; } = Tier(10,
        ("Tune up", "Tune your ukulele before you play.", TuneUkulele, Category.Routine, 1),
        ("One song", "Play any song to its end.", PlaySongs, Category.Songs, 1),
        ("One lesson", "Finish your next lesson.", CompleteNextLessons, Category.Skill, 1),
        ("Nimble fingers", "Finish a chord practice.", CompleteChordPractices, Category.Chords, 1),
        ("Swing your hand", "Finish a strumming practice.", CompleteStrummingPractices, Category.Skill, 1),
        ("A first handful", "Earn 30 points, wherever you like.", EarnXP, Category.UkuleleLevel, 30));

    /// <summary>
    /// For the kinds that measure time, ProgressChallenge has to be given seconds, as its amount is
    /// added to progress towards targets such as 300.
    /// </summary>
    public static IReadOnlyList<ChallengeTemplate> SilverTemplates { get; } = Tier(20,
        ("Two songs", "Play two songs to their end.", PlaySongs, Category.Songs, 2),
        ("Something featured", "Play one of the featured songs to its end.", PlaySongFromFeaturedCollection,
            Category.Songs, 1),
        ("Two lessons", "Finish your next two lessons.", CompleteNextLessons, Category.Skill, 2),
        ("Name that chord", "Finish a chord quiz.", CompleteQuizzes, Category.Chords, 1),
        ("Five minutes of learning", "Spend five minutes in your lessons.", SpendTimeLearning, Category.Routine,
            5 * Minute),
        ("Five minutes of strumming", "Keep your hand swinging for five minutes.", SpendTimeStrumming, Category.Skill,
            5 * Minute),
        ("Play along", "Jam with one of the bands.", JamAlongToJamTrack, Category.Skill, 1));

    /// <summary>
    /// Some kinds return from the lower tiers with a higher target, as PlaySongs does with 1, 2 and
    /// 3. Should one day hold two of a kind, ProgressChallenge fills them one after the other, not
    /// both at once.
    /// </summary>
    public static IReadOnlyList<ChallengeTemplate> GoldTemplates { get; } = Tier(30,
        ("Nailed it", "Give yourself three stars for a song.", FinishSongWithFullStars, Category.Songs, 1),
        ("All of today's practice", "Finish every task of your daily practice.", CompletePracticeSession,
            Category.Routine, 1),
        ("Three songs", "Play three songs to their end.", PlaySongs, Category.Songs, 3),
        ("A good day", "Earn 100 points, wherever you like.", EarnXP, Category.UkuleleLevel, 100),
        ("Two chord practices", "Finish two chord practices.", CompleteChordPractices, Category.Chords, 2),
        ("Ten minutes of learning", "Spend ten minutes in your lessons.", SpendTimeLearning, Category.Routine,
            10 * Minute));

    /// Where somebody is sent who wants to do it.
    public static ShortcutType GetShortcutTypeForChallengeType(ChallengeType type) => type switch
    {
        CompleteNextLessons or EarnXP or SpendTimeLearning or JamAlongToJamTrack => LearningPath,
        CompleteChordPractices or GainLevelInChords => ChordPracticeCollection,
        CompleteStrummingPractices or SpendTimeStrumming or GainLevelInSkills => StrummingPracticeCollection,
        CompleteQuizzes => ShortcutType.Quiz,
        TuneUkulele or GainLevelInRoutine => ShortcutType.Tuner,
        PlaySongs or FinishSongWithFullStars or GainLevelInSongs => SongsLibrary,
        CompletePracticeSession => TodaysPractice,
        PlaySongFromFeaturedCollection => SongCollection,
        _ => Instead(LearningPath, $"No shortcut type mapping found for challenge type: {type}"),
    };

    /// Three different ones, also where objectives lead to the same place.
    public static List<ShortcutType> GetShortcutTypesForChallengeTypes(IReadOnlyList<ChallengeType> challengeTypes)
    {
        // With a wrong number the kinds are dropped altogether, and the result is the first three
        // of Others: LearningPath, SongsLibrary and TodaysPractice.
        if (challengeTypes.Count != MostShortcuts)
        {
            Log.Error("GetShortcutTypesForChallengeTypes requires exactly 3 challenge types");
            challengeTypes = [];
        }

        // Places of the objectives come first and keep their order, and Distinct makes room for
        // the fillers. PlaySongs, EarnXP and PlaySongs give SongsLibrary and LearningPath, and
        // TodaysPractice is added as the first filler not yet there.
        return
        [
            .. challengeTypes.Select(GetShortcutTypeForChallengeType).Concat(Others).Distinct().Take(MostShortcuts),
        ];
    }

    /// The colour of a chest. The icon is the same for all.
    public static string GetChestColourForTier(ChallengeTier tier) => tier switch
    {
        ChallengeTier.Gold => "chest-gold",
        ChallengeTier.Silver => "chest-silver",
        ChallengeTier.Bronze => "chest-bronze",
        _ => Instead(
            "chest-bronze",
            "No sprite found in GetChestSpriteForTier at DailyChallengeTemplateConfig.. using default"),
    };

    /// Of what is not known here, as other versions may have stored it.
    private static T Instead<T>(T usual, string complaint)
    {
        // Logged at each lookup rather than thrown, so a stored value that is unknown here still
        // gets a chest or a shortcut.
        Log.Error(complaint);
        return usual;
    }

    /// <summary>
    /// The spread builds the array at once, so the templates are made a single time, when the class
    /// is initialised.
    /// </summary>
    private static ChallengeTemplate[] Tier(
        int reward, params IEnumerable<(string Title, string Description, ChallengeType Type, Category Category,
            int Target)> templates) =>
        [.. templates.Select(t =>
            new ChallengeTemplate(t.Title, t.Description, t.Type, t.Category, t.Target, RewardType.Xp, reward))];
}
