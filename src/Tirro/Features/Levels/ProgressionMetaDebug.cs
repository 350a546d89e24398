/*
 * Opens a sheet with the learner's levels, the XP rules as text and links that trigger test gains.
 * Build writes the rules once, and attaches this behaviour to the figures card, so that Refresh is
 * subscribed to the progression data when it is enabled. The links only send events to the
 * ProgressionManager; the figures change when new data reaches Refresh.
 */
using System.Globalization;
using Tirro.Model;
using Tirro.Shell;
using Tirro.UI;

namespace Tirro.Levels;

/// <summary>Shows developers the numbers behind the levels, and lets them earn XP.</summary>
internal sealed class ProgressionMetaDebug : LifecycleBehaviour
{
    private readonly ProgressionManager _levels;
    private readonly TextLabel _config = Parts.Label("", "Caption 2");

    /// <summary>
    /// Build makes a row from each label and Refresh fills it. A new enum value gets its row
    /// without a change here, but Refresh then also looks it up in CategoryLevelData.
    /// </summary>
    private readonly Dictionary<ProgressionCategory, TextLabel> _figures =
        Enum.GetValues<ProgressionCategory>().ToDictionary(static category => category, static _ => Rows.Value());

    private ProgressionMetaDebug(ProgressionManager levels) => _levels = levels;

    public static void Show()
    {
        if (ProgressionManager.Instance is { } levels)
            SheetFrame.Show("Levels", sheet => new ProgressionMetaDebug(levels).Build(sheet));
    }

    public void UpdateConfigText(string text) => _config.Text = text;

    /// <summary>Earns the XP of a chord practice, without recording an activity.</summary>
    public static void ChordCompletionTest() => EarnXp("testEventChords", ProgressionSubtype.ChordPractice);

    public static void SkillCompletionTest() => EarnXp("testEventSkill", ProgressionSubtype.CompleteUnit);

    public static void RoutineCompletionTest() => EarnXp("testEventRoutine", ProgressionSubtype.ActivateStreak);

    public static void SongCompletionTest() => EarnXp("testEventSongPlay", ProgressionSubtype.SongPlay);

    protected override void EnableStep()
    {
        base.EnableStep();
        // The subscription ends when the behaviour is disabled, so it is made on each enabling and
        // not once in the constructor.
        SubscribeUntilDisable(Progression.ProgressionData, Refresh);
    }

    private IEnumerable<SceneObject> Build(Dismissible sheet)
    {
        // Without rules the text stays empty, and the rest of the sheet is still built.
        if (_levels.ProgressionMetaData is { } rules)
            SetDebugConfigText(rules);
        return
        [
            Sections.Title("Levels", "Done", () => sheet.Dismiss()),
            Rows.Card("Figures", [.. _figures.Select(static row => Rows.ReadOnly("medal", $"{row.Key}", row.Value))])
                .With(this),
            new("Rules")
            {
                new LayoutElement { Preferred = new(-1, 120) },
                PageFrame.Column(0, 0, 0, new SceneObject("Text") { _config }),
            },
            Rows.Card("Tests",
                Rows.Link("chord-grid", "Finish a chord practice", ChordCompletionTest),
                Rows.Link("strumming-hand", "Finish a unit", SkillCompletionTest),
                Rows.Link("flame", "Begin a streak", RoutineCompletionTest),
                Rows.Link("songs", "Finish a song", SongCompletionTest),
                Rows.Link("close", "Begin anew", _levels.ResetCompletionData)),
        ];
    }

    private void Refresh(ProgressionData data)
    {
        foreach (var (category, figures) in _figures)
        {
            // The overall level has its own data and counts stars, so TotalStars follows "XP:" in
            // its row.
            figures.Text = category == ProgressionCategory.UkuleleLevel
                ? $"LVL: {data.UkuleleLevelData.UkeLevel} XP: {data.UkuleleLevelData.TotalStars}"
                : Describe(data.CategoryLevelData[category]);
        }
    }

    private static string Describe(CategoryLevel level) =>
        $"LVL: {level.Reached} UC: {level.Unclaimed} XP: {level.Xp}";

    /// <summary>
    /// The version is a float, so it is formatted with the invariant culture: 1.5 doesn't become
    /// "1,5" where the decimal sign is a comma.
    /// </summary>
    private void SetDebugConfigText(ProgressionMetaData rules)
    {
        var overall = rules.UkuleleLevelScaling;
        UpdateConfigText(string.Join('\n',
        [
            string.Create(CultureInfo.InvariantCulture, $"version: {rules.Version}"),
            $"{overall.Category} min: {overall.MinIncrement} max: {overall.MaxIncrement}",
            .. rules.CategoryScaling.Select(static scaling =>
                $"Scaling: {scaling.Category} min: {scaling.MinIncrement} max: {scaling.MaxIncrement}"),
            .. rules.Nodes.Select(static node => $"Node: {node.Subtype} xpAmount: {node.XpEarned}"),
        ]));
    }

    /// <summary>
    /// The id is fixed for each test, so a second press sends the same id, and only the timestamp
    /// differs. Without a manager nothing happens.
    /// </summary>
    private static void EarnXp(string id, ProgressionSubtype subtype) => ProgressionManager.Instance?.GainProgress(new()
    {
        id = id, progressionSubtype = subtype, Timestamp = Stage.Running.Clock.UtcNow.UtcDateTime,
    });
}
