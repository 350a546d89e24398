using System.Globalization;
using Orvo.Remoting.Storage;
using Tirro.Model;
using Tirro.Shell;

namespace Tirro.Levels;

using Orvo.Core;

/// <summary>Turns what the learner does into experience points (XP), and XP into levels. Each new level of a category
/// brings a star. The stars that the learner has claimed lead to the overall level, the Ukelevel.</summary>
public sealed partial class ProgressionManager : SingletonBehaviour<ProgressionManager>
{
    private IMutableObservable<ProgressionData>? _progression;

    /// <summary>Gains that aren't in the model yet, each with the state of its category before.</summary>
    private readonly List<ProgressionUpdate> _pendingUpdates = [];

    public required IAssetProvider PageAssets { get; init; }

    /// <summary>The rules for XP and levels; null until they are loaded.</summary>
    public ProgressionMetaData? ProgressionMetaData { get; private set; }

    /// <summary>Resolves when the rules are loaded.</summary>
    public Promise ProgressionReadyPromise { get; } = new();

    /// <summary>Raised with the XP that an activity has earned.</summary>
    public SceneEvent<int> OnXpEarned { get; } = new();

    /// <summary>Raised for a new level of a category, unless the learner has switched progress off.</summary>
    public SceneEvent<ProgressionCategory> OnLevelReached { get; } = new();

    /// <summary>Raised with the category and the kind of activity, such as "Chords,ChordPractice", and the gained
    /// XP.</summary>
    public SceneEvent<string, string> OnProgressionXpGained { get; } = new();

    /// <summary>Raised when the learner claims stars, with their category and its level.</summary>
    public SceneEvent<string, string> OnUkelevelClaimed { get; } = new();

    public SceneEvent<bool> OnToggleProgressTracking { get; } = new();

    public SceneEvent<bool> OnToggleFullScreenPopups { get; } = new();

    /// <summary>Raised for each gain once it is in the model, unless the learner has switched progress off.</summary>
    public SceneEvent<ProgressionUpdate> OnProgressionUpdated { get; } = new();

    /// <summary>Raised when something else needs the space of the toasts.</summary>
    public SceneEvent OnToastsHidden { get; } = new();

    /// <summary>Raised when toasts may be shown again.</summary>
    public SceneEvent OnToastsVisible { get; } = new();

    /// <summary>The learner's progress. In this class, it hides the static class with the same name.</summary>
    private static IMutableObservable<ProgressionData> Progression =>
        CoreModelLocator.CoreModel.CursorProgressionData();

    private static IMutableObservable<CategoryLevelData> Levels => Progression.CursorCategoryLevelData();

    /// <summary>Adds the XP for an activity. Does nothing until the rules are loaded.</summary>
    public void GainProgress(ProgressionEvent progressionEvent)
    {
        if (ProgressionMetaData?.FindNode(progressionEvent.progressionSubtype) is not { } node
            || FindScaling(node.Category) is not { } scaling)
        {
            return;
        }

        SetupProgressionToastUpdate(scaling);
        Levels.Swap(levels => levels.With(
            node.Category, levels[node.Category] with { Xp = levels[node.Category].Xp + node.XpEarned }));
        OnXpEarned.Raise(node.XpEarned);
        OnProgressionXpGained.Raise(
            $"{node.Category},{node.Subtype}", node.XpEarned.ToString(CultureInfo.InvariantCulture));
    }

    /// <summary>Returns the progress within a level, from 0 to 1.</summary>
    public float GetCurrentLevelCompletedPercentage(ProgressionCategory category, int level)
    {
        if (FindScaling(category) is not { } scaling)
            return 0;
        var xp = category == ProgressionCategory.UkuleleLevel
            ? Progression.Value.UkuleleLevelData.TotalStars : Levels.Value[category].Xp;
        scaling.ProcessXp(0, xp, out var gained);
        var required = scaling.GetRequiredXpForLevel(level);
        return required > 0 ? Math.Clamp((float)gained / required, 0, 1) : xp > 0 ? 1 : 0;
    }

    /// <summary>Returns the level that the learner has reached in the category of these rules.</summary>
    public int GetLevelAmount(ProgressionScaling scaling) => scaling.Category == ProgressionCategory.UkuleleLevel
        ? Progression.Value.UkuleleLevelData.UkeLevel : Levels.Value[scaling.Category].Reached;

    /// <summary>Returns the sum of the claimed levels of all categories.</summary>
    public static int GetTotalLevels(IObservable<CategoryLevelData> levels) =>
        CategoryLevelData.Categories.Sum(category => levels.Value[category].Claimed);

    /// <summary>Returns the sum of the reached levels of all categories. Claimed ones are included.</summary>
    public static int GetTotalUnclaimedLevels(IObservable<CategoryLevelData> levels) =>
        CategoryLevelData.Categories.Sum(category => levels.Value[category].Reached);

    public int GetTotalUnclaimedLevels() => GetTotalUnclaimedLevels(Levels);

    /// <summary>Returns the number of unclaimed levels of a category; for the Ukelevel, of all categories
    /// together.</summary>
    public int GetUnclaimedLevelAmount(ProgressionCategory category) => category == ProgressionCategory.UkuleleLevel
        ? GetTotalUnclaimedLevels(Levels) - GetTotalLevels(Levels)
        : Levels.Value[category].Unclaimed;

    /// <summary>Claims all stars of a category.</summary>
    public void ClaimCategoryLevels(ProgressionCategory category)
    {
        var reached = Levels.Value[category].Reached;
        Levels.Swap(levels => levels.With(category, levels[category].ToClaimed()));
        OnUkelevelClaimed.Raise($"{category}", reached.ToString(CultureInfo.InvariantCulture));
    }

    public void ClaimAllCategories() => Levels.Swap(ClaimStars);

    /// <summary>Resets the levels. The recorded activities are deleted too, since the next start would restore the
    /// levels from them.</summary>
    public void ResetCompletionData()
    {
        Progression.Swap(static data => data with
        {
            UkuleleLevelData = new(1, 0),
            CategoryLevelData = new(),
            ProgressionEvents = new PersistentTrie<string, ProgressionEvent>(),
        });
        CoreModelLocator.CoreModel.CursorTirrookeData().Swap(static data => data with { ProfileTutorialShown = false });
    }

    /// <summary>Hides toasts. What the learner gains meanwhile isn't shown later.</summary>
    public void SetToastHidden() => OnToastsHidden.Raise();

    public void SetToastVisible() => OnToastsVisible.Raise();

    public void SetUseFullPageToasts(bool active) => Progression.CursorUseFullScreenToasts().Reset(active);

    protected override void OnAwake()
    {
        LoadProgressionConfig().LogErrors();
        LimitDiplomaRequests().LogErrors();
    }

    protected override void DestroyStep()
    {
        _progression.Unsubscribe(CalculateLevels);
        base.DestroyStep();
    }

    private async Task LoadProgressionConfig()
    {
        var config = await PageAssets.Json("ProgressionConfig.json");
        if (!Exists)
            return;
        ProgressionMetaData = ProgressionMetaData.Read(config);
        ReadDiplomas(config["diploma_data"]);
        ProgressionReadyPromise.Resolve();
        _progression = Progression;
        _progression.Subscribe(CalculateLevels);
        TirroLogic.Instance?.ProfileLoaded.AddListener(RepairMergedProfile);
        RepairMergedProfile();
    }

    /// <summary>Repairs the learner's progress whenever a profile is loaded, see
    /// <see cref="ProfileRepair"/>.</summary>
    private void RepairMergedProfile()
    {
        if (ProgressionMetaData is { } rules)
            CoreModelLocator.CoreModel.Swap(model => ProfileRepair.Repair(model, rules));
    }

    private ProgressionScaling? FindScaling(ProgressionCategory category) =>
        category == ProgressionCategory.UkuleleLevel ? ProgressionMetaData?.UkuleleLevelScaling
            : ProgressionMetaData?.CategoryScaling.FirstOrDefault(scaling => scaling.Category == category);

    /// <summary>Remembers the state before a gain. If there is another gain in the same frame, the state stays, since
    /// the first gain isn't in the model yet.</summary>
    private void SetupProgressionToastUpdate(ProgressionScaling scaling)
    {
        if (_pendingUpdates.Exists(gain => gain.Category == scaling.Category))
            return;
        var before = LevelState.Of(scaling, Levels.Value[scaling.Category].Xp);
        _pendingUpdates.Add(new(scaling.Category, before, before));
    }

    /// <summary>Updates the levels after a change of the learner's progress, and shows the gains that are now in the
    /// model.</summary>
    private void CalculateLevels(ProgressionData progression)
    {
        if (ProgressionMetaData is not { } rules)
            return;
        Progression.Swap(data => ComputeLevels(data, rules));
        foreach (var gain in _pendingUpdates.ToArray())
            ShowProgressionToast(progression, gain);
    }

    private void ShowProgressionToast(ProgressionData progression, ProgressionUpdate pending)
    {
        if (FindScaling(pending.Category) is not { } scaling
            || progression.CategoryLevelData[pending.Category].Xp is var xp && xp <= pending.Before.Xp)
        {
            return;
        }

        _pendingUpdates.Remove(pending);
        if (!progression.UseProgressTrackers)
            return;
        var update = pending with { After = LevelState.Of(scaling, xp) };
        if (update.IsLevelUp)
            OnLevelReached.Raise(update.Category);
        OnProgressionUpdated.Raise(update);
    }

    /// <summary>Computes the levels from the XP, and the Ukelevel from the claimed stars.</summary>
    private static ProgressionData ComputeLevels(ProgressionData data, ProgressionMetaData rules)
    {
        var levels = data.CategoryLevelData;
        foreach (var scaling in rules.CategoryScaling)
        {
            var level = levels[scaling.Category];
            levels = levels.With(
                scaling.Category, level with { Reached = scaling.ProcessXp(1, level.Xp, out _) });
        }

        if (!rules.UseXpClaiming)
            levels = ClaimStars(levels);
        // The first level of each category is given, so it brings no star.
        var stars = CategoryLevelData.Categories.Sum(category => levels[category].Claimed - 1);
        return data with
        {
            CategoryLevelData = levels,
            UkuleleLevelData = new(rules.UkuleleLevelScaling.ProcessXp(1, stars, out _), stars),
        };
    }

    private static CategoryLevelData ClaimStars(CategoryLevelData levels) => CategoryLevelData.Categories.Aggregate(
        levels, static (all, category) => all.With(category, all[category].ToClaimed()));
}
