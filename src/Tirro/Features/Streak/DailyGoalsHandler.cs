/*
 * Keeps the choice in the toggles apart from the stored goal until the save bar calls
 * SetDailyGoalsAmount. Goals count from 1 and toggle indexes from 0, so one is added or subtracted
 * wherever a value crosses over. While the page is enabled, one subscription sets the toggles to
 * the stored goal, and another redraws today's card from the progress. Both end by comparing the
 * choice with the stored goal, which decides whether the bar shows unsaved changes.
 */
using Orvo.UI.Visual;
using Tirro.Model;
using Tirro.Shell;
using Tirro.UI;

namespace Tirro.Streak;

/// <summary>The page on which the learner sets the daily goal, and sees today's progress.</summary>
internal sealed class DailyGoalsHandler : StreakPageLink.Content, ISizeListener
{
    private const float TargetSize = 152;
    private const float CardHeight = 192;

    /// <summary>The height of the card on a low page, so that all goals can be seen.</summary>
    private const float LowCardHeight = 144;

    /// <summary>
    /// Compared with the height of the page, not of the card: a page of 779 gets the card of 144,
    /// and one of 780 the card of 192.
    /// </summary>
    private const float MinHeightForFullCard = 780;

    /// <summary>
    /// The position gives the goal: the first entry is row 1 and toggle index 0. GoalTargetPicture
    /// has a pick for each of these four goals, so a fifth entry would need another pick there.
    /// </summary>
    private static readonly (string Title, string Words)[] Goals =
    [
        ("Easy going", "One activity a day"), ("Steady", "Two activities a day"), ("Keen", "Three activities a day"),
        ("On fire", "Four activities a day"),
    ];

    /// <summary>
    /// Kept in a field because SizeChanged sets its height again after the card is built.
    /// </summary>
    private readonly LayoutElement _todaySize = new() { Preferred = new(-1, CardHeight) };
    private readonly SceneObject _todayCard;
    private readonly MultiToggle _goals;
    private readonly SaveBar _saveBar;

    public DailyGoalsHandler()
    {
        // Holds only its size at first. RefreshDailyGoals adds the content, and does so again at
        // each change.
        _todayCard = new("Today") { _todaySize };
        _saveBar = new("Your new goal is not saved yet.", SetDailyGoalsAmount);
        _goals = new() { SelectedIndex = StoredGoal - 1, OnSelected = { _ => CheckForUnsavedChanges() } };
    }

    private static int StoredGoal => Progression.ProgressionData.Value.SelectedTasksPerDay;

    public SceneObject Build() => new("Content")
    {
        RectNode.Fill(), this, PageFrame.Background(), PageFrame.TitleBar("Daily goal", RouterSingleton.GoBack),
        _saveBar.BuildColumn(8, _todayCard,
            new SceneObject("Question")
            {
                new VerticalGroup { Padding = new(0, 20, 0, 8), Spacing = 4, ForceExpand = (true, false) },
                new SceneObject("Title") { Parts.Label("How much a day?", "Heading 3") },
                new SceneObject("Words")
                {
                    Parts.Label("A song, a lesson, a practice or a quick tuning: each of them counts.", "Body 2"),
                },
            },
            new SceneObject("Goals") { new VerticalGroup { Spacing = 8, ForceExpand = (true, false) }, _goals }
                .With(Goals.Select(static (goal, i) => BuildRow(i + 1, goal.Title, goal.Words)))),
        _saveBar.Object,
    };

    public void SizeChanged() =>
        _todaySize.Preferred = new(-1, Rect.Height < MinHeightForFullCard ? LowCardHeight : CardHeight);

    protected override void EnableStep()
    {
        base.EnableStep();
        // Opening the page discards an unsaved choice, and so does a goal that was set on another device.
        SubscribeUntilDisable(Progression.ProgressionData.CursorSelectedTasksPerDay(), UpdateDailyGoalToggles);
        // The day is included because the card counts only today's events, so yesterday's count
        // must not stay after midnight. The handler needs just the first item, the progress.
        SubscribeUntilDisable(
            Progression.ProgressionData.Zip(DayChangeMonitor.Today), now => RefreshDailyGoals(now.Item1));
    }

    private static SceneObject BuildRow(int count, string title, string description)
    {
        // Starts inactive and is handed to the toggle as its mark. It repeats the number in the
        // colours of a chosen row and puts the check where the ring is, so it is added after both,
        // but before the texts, which stay on top.
        SceneObject mark = new("Chosen", active: false)
        {
            RectNode.Fill(), Selection.Background(Cards.Radius), BuildNumberLabel(count, "blue/700", "white/default"),
            new SceneObject("Check")
            {
                Anchored.Right(18, 26, 26),
                new RoundedImage { Radius = CornerRadius.Capsule, Colour = Theme.Colour("blue/700") },
                Parts.Icon("check", Anchored.Middle(18, 18), "white/default"),
            },
        };
        return Selection.Card(title, Cards.Radius, new Toggle { Mark = mark }).With(
            new LayoutElement { Preferred = new(-1, 72) }).With(
            BuildNumberLabel(count, "blue/50", "blue/700"),
            new SceneObject("Ring")
            {
                Anchored.Right(18, 26, 26), new Ring { Thickness = 2, Colour = Theme.Colour("border-strong") },
            },
            mark,
            Parts.Text(title, "Title 2", Anchored.Inside(78, 14, 50, 34)),
            Parts.Text(description, "Caption 1", Anchored.Inside(78, 37, 50, 12)));
    }

    private static SceneObject BuildNumberLabel(int count, string background, string colour) => new("Number")
    {
        Anchored.Left(14, 48, 48), new RoundedImage { Radius = 14, Colour = Theme.Colour(background) },
        Parts.Text($"{count}", "Heading 2", RectNode.Fill(), colour, HorizontalAlignment.Center,
            VerticalAlignment.Middle),
    };

    private void RefreshDailyGoals(ProgressionData progression)
    {
        var goal = progression.SelectedTasksPerDay;
        // Capped at the goal, so that five activities with a goal of 3 show as 3/3 and not 5/3.
        // The goal then counts as reached exactly when both numbers are equal.
        var completed = Math.Min(Progression.GetProgressionEventsForToday(progression.ProgressionEvents), goal);
        var isReached = completed >= goal;
        var colour = isReached ? "green/forest" : completed < 1 ? "blue/400" : "blue/700";
        // The old content must go first, or each update would lay another copy over it.
        _todayCard.DestroyChildren();
        _todayCard.Add(new SceneObject("Progress")
        {
            RectNode.Fill(),
            new RoundedImage { Radius = 24, Colour = Theme.Colour(isReached ? "surface-success" : "blue/50") },
            new SceneObject("Scaled content")
            {
                Anchored.Left(0, 372, CardHeight), new FillScaled { MaxScale = 1 },
                GoalTargetPicture.Build(Anchored.Left(20, TargetSize, TargetSize), goal),
                Parts.Text("Today", "Overline", Anchored.TopLeft(192, 44, 150, 16), colour),
                Parts.Text($"{completed}/{goal}", "Number 1", Anchored.TopLeft(192, 62, 170, 64), colour),
                Parts.Text("completed", "Title 2", Anchored.TopLeft(192, 124, 150, 24), colour),
            }.With(isReached
                ? [CompletionPopupStars.Build((-6, -26, 18), (168, -30, 22), (150, -160, 16), (30, -168, 12))] : []),
        });
        // The progress that arrives here also contains the stored goal, so the save bar is
        // compared again.
        CheckForUnsavedChanges();
    }

    private void UpdateDailyGoalToggles(int goal)
    {
        // A stored goal of 3 selects index 2. This overwrites a choice that isn't saved.
        _goals.SelectedIndex = goal - 1;
        CheckForUnsavedChanges();
    }

    private int GetSelectedToggleValue() => _goals.SelectedIndex + 1;

    /// <summary>
    /// Reads the stored goal afresh each time: with 3 stored, choosing 4 marks a change, and going
    /// back to 3 clears it.
    /// </summary>
    private void CheckForUnsavedChanges() => _saveBar.IsUnsaved = GetSelectedToggleValue() != StoredGoal;

    private void SetDailyGoalsAmount()
    {
        // Read once before storing, since the new value can come back through
        // UpdateDailyGoalToggles. The store and the event get the same number.
        var goal = GetSelectedToggleValue();
        Progression.ProgressionData.CursorSelectedTasksPerDay().Reset(goal);
        SceneData.OnDailyGoalsSet.Raise(goal);
        ToastManager.Show("Your daily goal is set.", Theme.Icon("check"));
    }
}
