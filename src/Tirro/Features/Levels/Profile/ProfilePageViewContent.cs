/*
 * Shows the learner's progression model on the profile and passes claims back to it. The
 * constructor builds the object tree once; EnableStep then subscribes to the model, and each value
 * goes through Show to the level display, the category cards, the streak chip and, if needed, the
 * diploma list. A claim runs the other way: a card calls ClaimStars, which asks ProgressionManager
 * to claim, and the resulting change of the model arrives through Show. The flag
 * _animateProgression is shared by these paths and decides whether a new value is animated or
 * simply set.
 */
using Modules.Init;
using Orvo.Music.Instrument;
using Tirro.Learn;
using Tirro.Model;
using Tirro.Shell;
using Tirro.Streak;
using Tirro.UI;

namespace Tirro.Levels;

/// <summary>The content of the profile: levels with their unclaimed stars, the streak, today's practice and the
/// diplomas.</summary>
internal sealed class ProfilePageViewContent : ProfilePageLink.Content
{
    private readonly TextLabel _name =
        Parts.Label("My progress", "Title 1", null, HorizontalAlignment.Center, VerticalAlignment.Middle);
    private readonly ProfilePageUkeLevelDisplay _level = new();
    private readonly SummaryChip _streak = new("flame", 0.46f, StreakPageView.EnterStreaks);
    private readonly SummaryChip _practice = new("check", 0.54f, static () => RouterSingleton.PushUrl("home/"));
    private readonly IReadOnlyList<ProfileProgressCategoryDisplay> _categories;
    private readonly SceneObject _summary = new("Summary")
    {
        new LayoutElement { Preferred = new(-1, 52) },
        new HorizontalGroup { Spacing = 12, ForceExpand = (false, true) },
    };
    private readonly SceneObject _diplomas = new("Cards")
    {
        new VerticalGroup { Spacing = 10, ForceExpand = (true, false) },
    };

    private readonly SceneObject _levels;
    private readonly PageTutorial _tutorial;

    /// <summary>The claimed diplomas when the list was last built. If null, it is built again.</summary>
    private IAssocable<string, DiplomaEvent>? _shownDiplomas;

    /// <summary>The completed lessons when the list of diplomas was last built.</summary>
    private IAssocable<string, string>? _shownLessons;

    /// <summary>Whether changes are animated. False while the page opens.</summary>
    private bool _animateProgression;

    public ProfilePageViewContent()
    {
        // The label can hold the learner's own display name, so tags in it are shown as plain
        // text.
        _name.WithTags = false;
        // The order of the configurations decides where the cards stand: BuildPair(0) takes the
        // first two and BuildPair(2) the next two, so at least four are needed. Every card gets
        // the same two callbacks and passes itself to them.
        _categories = [.. ProgressionUIConfig.All.Select(config =>
            new ProfileProgressCategoryDisplay(config, ClaimStars, CloseAllInfoPanels))];
        _levels = new SceneObject("Levels") { new VerticalGroup { Spacing = 12, ForceExpand = (true, false) } }
            .With(BuildPair(0), BuildPair(2));
        _tutorial = ProfileTutorial.Build(_level.Object.Rect, _levels.Rect);
        _name.OverflowMode = TextOverflow.Ellipsis;
        _name.Wrap = false;
        // The new object becomes this component's Object.
        _ = new SceneObject("Content")
        {
            RectNode.Fill(), this, PageFrame.Background(), PageFrame.TopGradient(),
            new SceneObject("Below the title")
            {
                Anchored.Inside(0, PageFrame.TitleHeight, 0, 0),
                PageFrame.Column(new ReadingWidth { Top = 0, Bottom = 32 }, 0, 12, _level.Object,
                    _summary.With(_streak.Object, _practice.Object), _levels, Sections.Title("Diplomas"), _diplomas),
            },
            BuildTitleBar(), _tutorial.Object,
        };
    }

    /// <summary>Starts the tutorial, even if the learner has seen it.</summary>
    public void StartTutorial() => _tutorial.Run();

    /// <summary>
    /// The settings sheet gets StartTutorial as a callback, for its row that explains levels.
    /// </summary>
    public void ToggleSettings() => ProgressSettings.Show(StartTutorial);

    protected override void WakeStep()
    {
        base.WakeStep();
        // This lasts until the page is destroyed, so the name also changes while the page is
        // closed. A name of "  Ana " is shown as "Ana", and a missing or blank one falls back to
        // "My progress".
        ServiceManager.Get<IAuthenticatedUser>().Then(user => SubscribeUntilDestroy(user, identity =>
            _name.Text = identity?.DisplayName?.Trim() is { Length: > 0 } name ? name : "My progress"));
        // The task isn't awaited, so that waking doesn't wait for the rules. LogErrors takes its
        // failures, which would otherwise go unnoticed.
        WaitForRules().LogErrors();
    }

    protected override void StartStep()
    {
        base.StartStep();
        // The listeners are added before RunAtFirstVisit, so that a tutorial that starts at once
        // still raises the scene's event.
        _tutorial.Started.AddListener(SceneData.OnProfileTutorialStarted.Raise);
        _tutorial.Done.AddListener(SceneData.OnProfileTutorialCompleted.Raise);
        _tutorial.RunAtFirstVisit();
    }

    protected override void EnableStep()
    {
        base.EnableStep();
        // Rebuild the diplomas, since lessons may have been completed while the page was closed.
        _shownDiplomas = null;
        // Zipping with the current day runs Show again when the day changes, which recounts the
        // streak even if the progression is the same.
        SubscribeUntilDisable(Progression.ProgressionData.Zip(DayChangeMonitor.Today), now => Show(now.Item1));
        SubscribeUntilDisable(
            CoreModelLocator.CoreModel.CursorPracticeSessionData().CursorCurrentPracticeSession(),
            UpdatePracticeSessionButton);
        // This switches the whole summary row, so today's practice disappears together with the
        // streak.
        SubscribeUntilDisable(HideStreaksExperiment.Instance?.Streaks, areShown => _summary.Active = areShown);
        // Set after the subscriptions, so that a value delivered while subscribing is shown
        // without animation.
        _animateProgression = true;
    }

    protected override void DisableStep()
    {
        // Without this, the first value at the next opening would be animated, as if the progress
        // had just been made.
        _animateProgression = false;
        base.DisableStep();
    }

    private SceneObject BuildTitleBar() => new("Title bar")
    {
        Anchored.Top(PageFrame.TitleHeight), new SceneObject("Name") { Anchored.Inside(104, 0, 104, 0), _name },
        Buttons.Back(RouterSingleton.GoBack),
        Buttons.Icon("bell", StreakPageView.EnterReminders, Anchored.Right(52, 44, 44), "text-primary"),
        Buttons.Icon("settings", ToggleSettings, Anchored.Right(8, 44, 44), "text-primary"),
    };

    private SceneObject BuildPair(int first) => new("Categories")
    {
        new LayoutElement { Preferred = new(-1, ProfileProgressCategoryDisplay.Height) },
        new HorizontalGroup { Spacing = 12, ForceExpand = (true, true) },
        _categories[first].Object, _categories[first + 1].Object,
    };

    /// <summary>Updates the page once the rules for levels and the lessons have loaded, if it was opened
    /// before.</summary>
    private async Task WaitForRules()
    {
        // Without a manager there are no rules to wait for, and the page stays as EnableStep has
        // filled it.
        if (ProgressionManager.Instance is not { } manager)
            return;
        var lessons = ActivityDataManager.Instance?.DataLoaded ?? Task.CompletedTask;
        // Everything was loaded before the page was shown.
        if (manager.ProgressionReadyPromise.IsResolved && lessons.IsCompleted)
            return;
        await manager.ProgressionReadyPromise;
        await lessons;
        // The page may have been destroyed or closed during the wait. If it is opened again later,
        // EnableStep shows the current values anyway.
        if (!Exists || !ActiveAndEnabled)
            return;
        _shownDiplomas = null;
        // The level and the number of stars are usually the same as before the wait, and the level
        // display skips an animated update with equal values. Without animation it runs in full,
        // which replaces the empty bar and the empty text about missing stars.
        _animateProgression = false;
        Show(Progression.ProgressionData.Value);
        _animateProgression = true;
    }

    private void Show(ProgressionData progression)
    {
        _level.ProcessUkeLevelDisplay(progression.UkuleleLevelData, _animateProgression);
        SetCategoryDisplays(progression.CategoryLevelData);
        UpdateStreakAndDailyGoalDisplays(progression);
        // Rebuild the diplomas only if they or the lessons have changed, and not before the path is loaded.
        var lessons = CoreModelLocator.CoreModel.Value.ContentVisits.CollectionLessonsCompleted;
        // Both collections are compared by reference, so a new collection causes a rebuild even if
        // its entries are equal. While the path's nodes are null, the method returns without
        // storing anything, so that a later call tries again. A missing ActivityDataManager
        // doesn't match the pattern and doesn't hold the list back.
        if (_shownDiplomas == progression.DiplomasEvents && _shownLessons == lessons
            || ActivityDataManager.Instance is { ActivityNodes: null })
        {
            return;
        }

        // Stored before the routine runs, so that another Show in the same frame doesn't start a
        // second rebuild. ProcessDiplomas also reads this field to find the claimed diplomas.
        _shownDiplomas = progression.DiplomasEvents;
        _shownLessons = lessons;
        StartRoutine(ShowDiplomasLater());
    }

    /// <summary>Builds the diplomas one frame later, to keep the first frame short.</summary>
    private IEnumerator<Wait> ShowDiplomasLater()
    {
        yield return Wait.NextFrame;
        ProcessDiplomas();
    }

    private void SetCategoryDisplays(CategoryLevelData levels)
    {
        foreach (var category in _categories)
            category.Initialize(levels);
    }

    private void UpdateStreakAndDailyGoalDisplays(ProgressionData progression)
    {
        // Below one week the chip uses muted colours. For example, 3 gives "3-week Streak" in
        // coral and 0 gives "0-week Streak" in grey.
        var weeks = Progression.GetConsecutiveWeeks(progression.ProgressionEvents);
        _streak.Show($"{weeks}-week Streak", weeks < 1 ? "surface-sunken" : "coral/100",
            weeks < 1 ? "text-secondary" : "coral/600");
    }

    private void UpdatePracticeSessionButton(PracticeSession session)
    {
        var done = session.Tasks?.Count(static task => task.Completed) ?? 0;
        var total = session.Tasks?.Count ?? 0;
        // A session without tasks doesn't count as done, although 0 equals 0. It is shown as
        // "0/4", while 3 of 3 completed tasks give "3/3" in the colours for success.
        var isDone = total > 0 && done == total;
        _practice.Show($"{done}/{(total > 0 ? total : 4)} Today's Practice", isDone ? "surface-success" : "blue/50",
            isDone ? "text-success-darker" : "blue/700");
    }

    /// <summary>Lists the diplomas of the learner's path, and those that were claimed on the other path.</summary>
    private void ProcessDiplomas()
    {
        _diplomas.DestroyChildren();
        var isBaritone = CoreModelLocator.CoreModel.Value.InstrumentDefinitionData.UkuleleTuning == TuningType.Baritone;
        foreach (var diploma in ProgressionManager.Instance?.DiplomaUiConfigs ?? [])
        {
            // The double comparison reads as (path is Baritone) == isBaritone, so a learner with
            // any other tuning gets the diplomas that aren't for Baritone. A claimed diploma is
            // listed whatever its path, but an unlisted one never is, even if claimed.
            if (diploma.BeginAt != Diploma.Unlisted && (diploma.LearningPathType == TuningType.Baritone == isBaritone
                || _shownDiplomas?.ContainsKey(diploma.Id) == true))
            {
                _diplomas.Add(ProfilePageDiplomaCard.Initialize(diploma));
            }
        }
    }

    private void ClaimStars(ProfileProgressCategoryDisplay category)
    {
        // The source must be set before the claim, since the level display uses it up at its next
        // full update. If the model changed first, the stars would be counted without flying.
        _level.SetStarSource(category);
        ProgressionManager.Instance?.ClaimCategoryLevels(category.Category);
    }

    private void CloseAllInfoPanels(ProfileProgressCategoryDisplay except)
    {
        // The card that was clicked is left out, because it opens or closes its own panel after
        // this call.
        foreach (var category in _categories)
        {
            if (category != except)
                category.CloseInfoPanel();
        }
    }
}
