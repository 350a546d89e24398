/*
 * Builds and animates the popup for a longer streak, and queues it together with the one that
 * welcomes a learner back. OpenPopup records the celebration under the current week before it is
 * shown, so that RemovePending can find it later. Build puts the picture, the title and the weeks
 * into a card and attaches this behaviour to it. StartStep then runs the animation, which replaces
 * the previous number with the new one.
 */
using Tirro.Model;
using Tirro.Shell;
using Tirro.UI;

namespace Tirro.Streak;

/// <summary>The popup that celebrates a longer streak. The number of weeks grows by one, and a flame appears behind
/// it.</summary>
internal sealed class StreakPopup : Behaviour
{
    private const float Size = 192;
    private const float Border = 8;
    private const float RiseDistance = 84;
    private const float FlameSize = 156;

    private const string CelebrationKind = "streak";

    /// <summary>How many of the latest weeks are shown by their numbers.</summary>
    private const int MaxWeeks = 5;

    private static readonly (float X, float Y, float Size)[] StarsBesideFlame =
        [(-128, -30, 26), (126, -22, 20), (-142, -100, 16), (142, -96, 24)];

    private readonly Dismissible _dismissible = new();
    private readonly int _weeks;
    private readonly TextLabel _number;
    private readonly SceneObject _flame;
    private readonly SceneObject _numberObject;

    /// <summary>
    /// The label starts with the number before this week, so a streak of 1 begins at 0.
    /// ChangeWeekNumber sets the real number during the animation.
    /// </summary>
    private StreakPopup(int weeks)
    {
        _weeks = weeks;
        _number = Parts.Label($"{weeks - 1}", "Number 1", "text-primary", HorizontalAlignment.Center,
            VerticalAlignment.Middle);
        _number.Wrap = false;
        _number.MinSize = 20;
        _numberObject = new("Number") { Anchored.Middle(FlameSize / 2, 70, y: -13), _number };
        var red = Theme.Colour("action-primary");
        _flame = new("Flame")
        {
            Anchored.Middle(FlameSize, FlameSize),
            new Icon { Shape = Theme.Icon("flame"), Colour = red, FillColour = red },
        };
    }

    /// <summary>
    /// The Sunday on which the current week began, as text. It is the same from Sunday to Saturday,
    /// so it serves as the key of the week's celebration.
    /// </summary>
    private static string ThisWeek =>
        ActivityUrl.FormatDay(CompletedWeek.SundayOf(Stage.Running.Clock.LocalNow.DateTime));

    public static void OpenPopup(int weeks)
    {
        // The week is read once, for the key and for the condition. The condition compares it with
        // the current week when it is called, so it no longer holds if the popup has waited past
        // Saturday.
        var week = ThisWeek;
        NoticeQueue.ShowPopup(
            PendingCelebrations.Add(CelebrationKind, week, () => new StreakPopup(weeks).Build()),
            () => week == ThisWeek);
    }

    /// <summary>Removes this week's pending celebration. Returns whether there was one, which means that the program
    /// ended before it was shown.</summary>
    public static bool RemovePending() => PendingCelebrations.RemoveAll(CelebrationKind).Contains(ThisWeek);

    /// <summary>Welcomes a learner who has lost the streak and plays again.</summary>
    public static void OpenWelcomeBack() => NoticeQueue.ShowPopup(static () =>
    {
        // Made within the function, so that each popup has its own, shared by its button and the
        // popup itself.
        Dismissible dismissible = new();
        return PopupFrame.Build("Welcome back", PopupFrame.Medal("ukulele"),
            PopupFrame.TitleAndText("Good to see you", "Where were we? Your songs have been waiting."),
            PopupFrame.AnswerButtons(["Let's play"], _ => dismissible.Dismiss("ok"))).With(dismissible);
    });

    public void ClosePopup() => _dismissible.Dismiss("ok");

    protected override void StartStep()
    {
        // The flame must be hidden before the sequence starts, since its growth from 0 to 1 is the
        // last step. Otherwise it would be seen at full size behind the old number.
        _flame.Rect.Scale = Vector2.Zero;
        ChangeStreakNumber();
    }

    private SceneObject Build()
    {
        var popup = PopupFrame.Build("Streak", BuildPicture(),
            new SceneObject("Title")
            {
                Parts.Label($"You're on a\n{_weeks}-week streak!", "Heading 1", align: HorizontalAlignment.Center),
            },
            BuildWeeks(_weeks),
            PopupFrame.AnswerButtons(["Keep it going", "See my streak"], chosen =>
            {
                // Both answers close the popup. The index counts from 0, so 1 is "See my streak",
                // which then opens the page.
                ClosePopup();
                if (chosen == 1)
                    StreakPageView.EnterStreaks();
            }));
        // Makes room for the part of the medal that hangs into the card: 192 - 84 = 108, and 32
        // more as a gap, which is 140 in all.
        if (popup.Get<VerticalGroup>() is { } column)
            column.Padding = column.Padding with { Top = Size - RiseDistance + 32 };
        return popup.With(_dismissible).With(this)
            .With(CompletionPopupStars.Build(StarsBesideFlame),
                ConfettiParticleHandler.BuildAroundCard(new(ConfettiColor.Mixed)));
    }

    /// <summary>
    /// The number shrinks to nothing, is replaced while it can't be seen, and grows to slightly
    /// more than its first size. Only then does the flame appear. The steps take 0.3 + 0.4 + 0.3 +
    /// 0.6 + 0.5 = 2.1 seconds.
    /// </summary>
    private void ChangeStreakNumber()
    {
        var number = _numberObject.Rect;
        new Sequence(this).Wait(0.3f).Append(number.TweenScale(0, 0.4f).Ease(Ease.InBack)).Call(ChangeWeekNumber)
            .Wait(0.3f).Append(number.TweenScale(1.1f, 0.6f).Ease(Ease.OutBack))
            .Append(_flame.Rect.TweenScale(1, 0.5f).Ease(Ease.OutBack)).Play();
    }

    private void ChangeWeekNumber()
    {
        _number.Text = $"{_weeks}";
        // The colour changes with the number, because the flame that soon appears behind it has
        // the colour of an action.
        _number.Colour = Theme.Colour("text-on-action");
    }

    private SceneObject BuildPicture() => new("Picture")
    {
        new RectNode
        {
            // Hangs the picture on the middle of the card's top edge. Its centre is at 84 - 96 =
            // -12, so the medal rises 84 above the edge. The picture is 192 + 2 * 8 = 208 wide,
            // which leaves a rim of 8 around the medal. The layout must ignore it, or the column
            // would place it like the other rows.
            Anchor = new(0.5f, 1), Position = new(0, RiseDistance - Size / 2), SizeDelta = new(Size + 2 * Border),
        },
        new LayoutElement { Ignored = true }, new RoundedImage { Radius = CornerRadius.Capsule },
        Pictures.Medal(Anchored.Middle(Size, Size), null, "streak gradient"), _flame, _numberObject,
    };

    /// <summary>
    /// Shows one flame for each week, the oldest first and this week last. A streak of 3 gives the
    /// weeks 2, 1 and 0 weeks ago; a streak of 8 is cut to the latest five, from 4 to 0.
    /// </summary>
    private static SceneObject BuildWeeks(int count) => new SceneObject("Weeks")
    {
        new LayoutElement { Preferred = new(-1, 76) },
        new RoundedImage { Radius = 16, Colour = Theme.Colour("coral/50") },
        new HorizontalGroup { Padding = new(0, 12), ForceExpand = (true, true) },
    }.With(Enumerable.Range(0, Math.Min(count, MaxWeeks)).Reverse().Select(weeksAgo => new SceneObject("Week")
    {
        Parts.Icon("flame", Anchored.Top(26), "action-primary"),
        Parts.Text(
            // A single week of the year would puzzle a new learner.
            count > 1 ? GetWeekOfYear(weeksAgo) : "This week", "Caption 1", Anchored.Bottom(20),
            align: HorizontalAlignment.Center),
    }));

    /// <summary>Returns the week of the year, which depends on its last day: the week around New Year is the first of
    /// the new year.</summary>
    private static string GetWeekOfYear(int weeksAgo) =>
        $"{new CompletedWeek(
            CompletedWeek.SundayOf(Stage.Running.Clock.LocalNow.Date).AddDays(6 - 7 * weeksAgo)).week}";
}
