/*
 * Shows the daily practice on the Practice tab, either as a list of tasks or as a locked notice.
 * RenderPracticeSession turns the stored session into a JSON item with a type, a height and the
 * tasks; Render later reads that item and rebuilds the body from it. Completion marks, the tip and
 * the next link come from the stored session instead, read while the body is built. The info
 * button and the confetti write back to the same stored data through Practice.
 */
using Tirro.Learn;
using Tirro.Model;
using Tirro.Shell;
using Tirro.UI;

namespace Tirro.DailyPractice;

[GenerateJson("practice_sessions", "practice_sessions_disabled")]
internal sealed partial record PracticeSessionItem() : CardItem
{
    public IReadOnlyList<PracticeTaskItem> Tasks { get; init; } = [];
}

/// <summary>The Practice tab's card with today's tasks, or with what the learner must do to unlock them.</summary>
public sealed class PracticeSessionCardRenderer : ContentItemRenderer
{
    /// <summary>
    /// These heights are used twice, to compute the height of the item and to place its parts in
    /// BuildTasks, so both must change together.
    /// </summary>
    private const float HeadHeight = 44;
    private const float TipHeight = 62;
    private const float RowHeight = 69;
    private const float FootHeight = 72;
    private const float LockedHeight = 264;

    private PracticeSessionCardRenderer() { }

    /// <summary>
    /// This is a cursor into the core model, so a Swap on it changes the shared practice data and
    /// not a copy held by this card.
    /// </summary>
    private static IMutableObservable<PracticeSessionData> Practice =>
        CoreModelLocator.CoreModel.CursorPracticeSessionData();

    /// <summary>
    /// The locked height is only a starting value, since Render sets the height from its item.
    /// </summary>
    public static SceneObject Build()
    {
        PracticeSessionCardRenderer card = new();
        return new("Daily practice") { Anchored.Top(LockedHeight), new Group(), card, card.Body };
    }

    /// <summary>Creates the JSON item that this card shows, from the current session.</summary>
    internal static JsonNode RenderPracticeSession()
    {
        var (session, hasTip) = (Practice.Value.CurrentPracticeSession, Practice.Value.ShowPracticeSessionTooltip);
        // The pattern also fails for a missing session and for a null or empty task list, so those
        // show the locked card too. Past this test, the session has at least one task.
        var isOpen = session is { Locked: false, Tasks.Count: > 0 };
        // Four tasks with the tip give 44 + 62 + 4 * 69 + 72 = 454, and without it 392.
        return new PracticeSessionItem
        {
            Type = isOpen ? "practice_sessions" : "practice_sessions_disabled",
            Id = "practice_sessions",
            Height = isOpen
                ? HeadHeight + (hasTip ? TipHeight : 0) + RowHeight * (session.Tasks?.Count ?? 0) + FootHeight
                : LockedHeight,
            Tasks = isOpen ? PracticeTaskCards.CreateItems(session) : [],
        }.ToJson();
    }

    public override void Render(JsonNode json, IContentRenderingContext context)
    {
        PracticeSessionItem item = new(json);
        var session = Practice.Value.CurrentPracticeSession;
        Rect.Height = item.Height;
        // The type was fixed when the item was created, so it decides the layout even if the
        // stored session has changed since.
        var isUnlocked = item.Type == "practice_sessions";
        Body.ReplaceChildren(isUnlocked ? BuildTasks(item.Tasks, session) : BuildLocked());
        // The flag is checked only when the tasks are shown, so a locked card doesn't use up the
        // celebration. UnlockRoutine clears it, which keeps the next Render from repeating the
        // confetti.
        if (isUnlocked && session.Animate)
            UnlockRoutine();
    }

    /// <summary>
    /// As an iterator, this runs only while ReplaceChildren goes through the result, and reads the
    /// tip flag then.
    /// </summary>
    private static IEnumerable<SceneObject> BuildTasks(IReadOnlyList<PracticeTaskItem> tasks, PracticeSession session)
    {
        var hasTip = Practice.Value.ShowPracticeSessionTooltip;
        var top = HeadHeight + (hasTip ? TipHeight : 0);
        yield return Parts.Text(
            "Today's practice", "Heading 3", Anchored.Top(HeadHeight, 0), vertical: VerticalAlignment.Middle);
        yield return Buttons.Icon("info", ToggleToolTip, Anchored.TopRight(-10, 0, HeadHeight, HeadHeight));
        if (hasTip)
        {
            yield return Parts.Text(
                "A few small tasks out of what you have learned. There are new ones every day.",
                "Body 1", Anchored.Top(TipHeight, HeadHeight), "text-secondary");
        }

        var rows = Rows.Card("Tasks", [.. tasks.Select(task => BuildTask(task, session.Tasks ?? []))]);
        // The rows begin below the head, at 44, or at 106 when the tip is between them. Four tasks
        // make the card 4 * 69 + 3 = 279 high.
        rows.Add(Anchored.Top(RowHeight * tasks.Count + 3, top));
        yield return rows;
        // A null link means that there is nothing left to open, and the countdown takes the place
        // of the button. The button keeps the link found here and doesn't search again on a tap.
        yield return PracticeTaskCards.FindNextLink(session) is { } next
            ? Buttons.Primary("Practise", () => Open(next), Anchored.Bottom(Buttons.Height))
            : BuildCountdown();
    }

    private static SceneObject BuildTask(PracticeTaskItem task, IReadOnlyList<PracticeSessionTask> sessionTasks)
    {
        var (icon, background, colour) = LessonStyle.ForKind(task.CardType);
        // The item holds an index into the session's tasks. If the session is now shorter, the
        // lookup gives null, which isn't equal to true, and the row keeps the style of its kind.
        if (sessionTasks.ElementAtOrDefault(task.PracticeSessionIndex)?.Completed == true)
        {
            icon = "check";
            background = "surface-success";
            colour = "green/forest";
        }
        // A completed row still gets its link, so the learner can repeat the task.
        return Rows.LinkWithTile(
            icon, background, colour, task.Title, task.Subtitle, () => Open(task.Link));
    }

    private static SceneObject BuildCountdown()
    {
        // The label is shared: the countdown writes the remaining time into it, and the Time
        // object below puts it on screen.
        var time = Parts.Label("", "Title 2", "text-success-darker", HorizontalAlignment.Center);
        return new("All done")
        {
            Anchored.Bottom(52), new PracticeSessionCountdown { TimerText = time },
            Parts.Text("All done for today. New tasks in", "Caption 1", Anchored.Top(20, 4),
                align: HorizontalAlignment.Center),
            new SceneObject("Time") { Anchored.Top(24, 24), time },
        };
    }

    private static IEnumerable<SceneObject> BuildLocked() =>
    [
        new SceneObject("Picture")
        {
            new RectNode { Anchor = new(0.5f, 1), Position = new(0, -50), SizeDelta = new(84) },
            new RoundedImage { Radius = CornerRadius.Capsule, Colour = Theme.Colour("surface-sunken") },
            Parts.Icon("lock", Anchored.Middle(36, 36), "grey/500"),
        },
        Parts.Text("Your daily practice", "Heading 3", Anchored.Top(28, 106), align: HorizontalAlignment.Center),
        Parts.Text("It opens after a few modules,\nwith something new every day.", "Body 1", Anchored.Top(52, 138),
            "text-secondary", HorizontalAlignment.Center),
        Buttons.Secondary("Go on learning", PracticeSessionHomeWidgetRenderer.SelectLearn, Anchored.Bottom(52, 8)),
    ];

    private static void Open(string link)
    {
        HomePageAnalytics.OnPracticeWidgetSelected(link);
        RouterSingleton.PushUrl(link);
    }

    /// <summary>
    /// The data is replaced by a changed copy, as the rest of it has to stay as it was. Nothing is
    /// rebuilt here; the new value takes effect when the item and the body are next created.
    /// </summary>
    private static void ToggleToolTip() => Practice.Swap(
        static data => data with { ShowPracticeSessionTooltip = !data.ShowPracticeSessionTooltip });

    /// <summary>Throws confetti for a session that was just unlocked, and remembers that it was celebrated.</summary>
    private void UnlockRoutine()
    {
        ConfettiParticleHandler.FlyBehind(Object, new(ConfettiColor.Mixed));
        // The swap goes through the cursor of the current session, so the other practice data is
        // left alone.
        Practice.CursorCurrentPracticeSession().Swap(static session => session with { Animate = false });
    }
}
