/*
 * Builds a row of two chips and a round level button, and keeps them up to date while the
 * component is enabled. Build is the way in: it makes the component and places it in the same
 * object as the views it updates. EnableStep then subscribes to the progress data, the current
 * practice session and the streak experiment. Progress goes through SetProgressionHeader to the
 * level and the streak, session tasks through SetDailyGoalsHeader to the practice chip.
 */
using Tirro.Model;
using Tirro.Shell;
using Tirro.UI;
using Category = Tirro.Model.ProgressionCategory;

namespace Tirro.Levels;

/// <summary>Shows the streak, today's practice and the Ukelevel in the upper corner of a page.</summary>
internal sealed class ProgressionHeader : LifecycleBehaviour
{
    /// <summary>The width, which is enough for a streak of three digits.</summary>
    public const float Width = 192;

    /// <summary>
    /// The minimum widths of 54 and 70, the 44 of the level button and two gaps of 6 make 180. That
    /// leaves 12 of Width for chips that grow with their number.
    /// </summary>
    private readonly Chip _streak = new("flame", 54, "streak/");
    private readonly Chip _practice = new("check", 70, "practice/");
    private readonly TextLabel _level =
        Parts.Label("", "Title 2", "text-upsell-primary", HorizontalAlignment.Center, VerticalAlignment.Middle);
    private readonly Ring _ring = new() { Thickness = 4 };
    private readonly SceneObject _levelDisplay;
    private readonly SceneObject _starWithoutLevel;
    private readonly SceneObject _unclaimedStar;
    private readonly bool _hasPractice;

    /// <summary>Whether the unclaimed stars would have been enough for the next level at the last update.</summary>
    private bool _isClaimable;

    /// <summary>
    /// Private, since a header works only inside the object that Build assembles.
    /// </summary>
    private ProgressionHeader(bool hasPractice)
    {
        _hasPractice = hasPractice;
        _levelDisplay = new("Reached")
        {
            RectNode.Fill(),
            new SceneObject("Track") { RectNode.Fill(5),
                new Ring { Thickness = 4, Colour = Theme.Colour("bar-track") } },
            new SceneObject("Done") { RectNode.Fill(5), _ring }, new SceneObject("Number") { RectNode.Fill(), _level },
        };
        _starWithoutLevel = Parts.Icon("star-filled", Anchored.Middle(22, 22), "accent1");
        // The headers behind it have the colour of stars.
        _unclaimedStar = new("Unclaimed star")
        {
            Anchored.TopRight(-4, -4, 18, 18),
            new RoundedImage { Radius = CornerRadius.Capsule, Colour = Theme.Colour("action-primary") },
            Parts.Icon("star-filled", Anchored.Middle(12, 12), "white/default"),
        };
    }

    /// <param name="hasPractice">Whether the header also shows the count of today's tasks.</param>
    public static SceneObject Build(RectNode rect, bool hasPractice = true)
    {
        ProgressionHeader header = new(hasPractice);
        return new("Progress so far")
        {
            rect, header, new HorizontalGroup { Spacing = 6, Alignment = new(1, 0.5f) },
            header._streak.Object, header._practice.Object, new SceneObject("Level")
            {
                new LayoutElement { Preferred = new(44), Min = new(44) },
                new RoundedImage { Radius = CornerRadius.Capsule, Shadow = Theme.Elevation("1") },
                new Button { Clicked = { static () => RouterSingleton.PushUrl("profile/") } }, new FocusRing(),
                new HoverShade(), header._levelDisplay, header._starWithoutLevel, header._unclaimedStar,
            },
        };
    }

    protected override void EnableStep()
    {
        base.EnableStep();
        // Joined with the day, so that the header is also computed anew when the day changes and
        // the data doesn't. Only the data, Item1, is passed on.
        SubscribeUntilDisable(
            Progression.ProgressionData.Zip(DayChangeMonitor.Today), now => SetProgressionHeader(now.Item1));
        // A session without a task list counts as 0 of 0, which hides the chip.
        SubscribeUntilDisable(
            CoreModelLocator.CoreModel.CursorPracticeSessionData().CursorCurrentPracticeSession(), session =>
                SetDailyGoalsHeader(
                    session.Tasks?.Count(static task => task.Completed) ?? 0, session.Tasks?.Count ?? 0));
        SubscribeUntilDisable(HideStreaksExperiment.Instance?.Streaks, areShown => _streak.Object.Active = areShown);
        // The page can open before the rules of levels are loaded.
        if (ProgressionManager.Instance?.ProgressionReadyPromise is { IsPending: true } rules)
        {
            // The subscription above may have run without the rules, so the level is shown again
            // once they are there.
            rules.WhenSettled(() =>
            {
                // The header may be gone by the time the promise settles.
                if (Exists)
                    SetProgressionHeader(Progression.ProgressionData.Value);
            });
        }
    }

    private void SetProgressionHeader(ProgressionData progression)
    {
        // Switching trackers off hides the level and stops the unclaimed star, but the streak is
        // still updated.
        ToggleProgressionDisplay(progression.UseProgressTrackers);
        var unclaimed = ProgressionManager.Instance?.GetUnclaimedLevelAmount(Category.UkuleleLevel) ?? 0;
        _unclaimedStar.PulseWhile(progression.UseProgressTrackers && unclaimed > 0, 1.3f);
        ShowLevel(progression.UkuleleLevelData, unclaimed);
        SetStreaksHeader(Progression.GetConsecutiveWeeks(progression.ProgressionEvents));
    }

    /// <summary>
    /// Exactly one of the two is active, so the button shows either the level or a plain star.
    /// </summary>
    private void ToggleProgressionDisplay(bool isShown)
    {
        _levelDisplay.Active = isShown;
        _starWithoutLevel.Active = !isShown;
    }

    private void SetStreaksHeader(int streakLength) => _streak.Show(
        $"{streakLength}", streakLength > 0 ? "coral/100" : "surface-sunken",
        streakLength > 0 ? "coral/600" : "text-secondary");

    /// <summary>Shows the level. Unclaimed stars fill the ring as if they were claimed. If they are enough for the next
    /// level, the ring turns green.</summary>
    private void ShowLevel(UkeLevelData data, int unclaimed)
    {
        var level = Math.Max(1, data.UkeLevel);
        _level.Text = $"{level}";
        var gained = 0;
        // Without rules, this keeps the ring all but empty and the level not claimable.
        var required = int.MaxValue;
        if (ProgressionManager.Instance?.ProgressionMetaData?.UkuleleLevelScaling is { } scaling)
        {
            // Only the remainder is used: gained is the number of stars that count towards the
            // next level, while the level itself comes from the data.
            scaling.ProcessXp(0, data.TotalStars, out gained);
            // At least 1, since the ring's amount is divided by it.
            required = Math.Max(1, scaling.GetRequiredXpForLevel(level));
        }

        // With 2 gained, 3 unclaimed and 4 required, 5 of 4 makes the level claimable, and the
        // ring is capped at full. With only 1 unclaimed, the ring stands at 0.75 and keeps its
        // usual colour. Claimed stars alone never turn it green.
        var isClaimable = unclaimed > 0 && gained + unclaimed >= required;
        _ring.Amount = Math.Min(1, (float)(gained + unclaimed) / required);
        _ring.Colour = Theme.Colour(isClaimable ? "green/sprout" : "accent1");
        _level.Colour = Theme.Colour(isClaimable ? "text-success-darker" : "text-upsell-primary");
        // Bubbles mark the change to claimable, not each update while it stays so. The flag starts
        // as false, so a new header with enough stars shows them at its first update that has the
        // rules.
        if (isClaimable && !_isClaimable)
            BubblesTweenEffect.ShowAt(_levelDisplay, "green/sprout", 0.7f);
        _isClaimable = isClaimable;
    }

    /// <summary>Shows how many of today's tasks are done. Hidden while there are none.</summary>
    private void SetDailyGoalsHeader(int completed, int tasks)
    {
        // With no tasks isDone is true, as 0 >= 0, but the chip is hidden then.
        _practice.Object.Active = _hasPractice && tasks > 0;
        var isDone = completed >= tasks;
        _practice.Show($"{completed}/{tasks}", isDone ? "surface-success" : "blue/50",
            isDone ? "text-success-darker" : "blue/700");
    }

    /// <summary>A button with an icon and a number.</summary>
    private sealed class Chip
    {
        private const float Height = 36;
        private const float NumberLeft = 34;

        private readonly RoundedImage _background = new() { Radius = CornerRadius.Capsule };
        private readonly TextLabel _number = Parts.Label("", "Button 2", "blue/700",
            vertical: VerticalAlignment.Middle);
        private readonly Icon _icon;
        private readonly LayoutElement _size;
        private readonly float _minWidth;

        /// <param name="minWidth">The minimum width. With a long number the chip becomes wider.</param>
        public Chip(string icon, float minWidth, string url)
        {
            _minWidth = minWidth;
            _size = new() { Preferred = new(minWidth, Height), Min = new(minWidth, Height) };
            _icon = new() { Shape = Theme.Icon(icon) };
            Object = new(icon)
            {
                _size, _background, new FocusRing(),
                new HoverShade(), new Button { Clicked = { () => RouterSingleton.PushUrl(url) } },
                new SceneObject("Icon") { Anchored.Left(11, 18, 18), _icon },
                new SceneObject("Number") { Anchored.Inside(NumberLeft, 0, 0, 0), _number },
            };
        }

        public SceneObject Object { get; }

        public void Show(string number, string background, string colour)
        {
            // Set first, since the width below is measured from this text.
            _number.Text = number;
            var length = NumberLeft + _number.PreferredWidth;
            // Preferred and minimum width change together, so that the layout keeps room for the
            // number. With a minimum of 54, a number 20 wide just fits (34 + 20 = 54), while one
            // 21 wide makes the chip 55 + 8 = 63.
            _size.Preferred = _size.Min = new(length <= _minWidth ? _minWidth : length + 8, Height);
            _background.Colour = Theme.Colour(background);
            _icon.Colour = _number.Colour = Theme.Colour(colour);
        }
    }
}
