using Tirro.Learn;
using Tirro.Model;
using Tirro.Shell;
using Tirro.UI;

namespace Tirro.DailyPractice;

[GenerateJson("practice_session_homecard")]
internal sealed partial record PracticeSessionHomeItem() : CardItem
{
    public IReadOnlyList<PracticeTaskItem> Tasks { get; init; } = [];
}

/// <summary>The home page's card for today's practice, with its tasks and a button for the next one.</summary>
public sealed class PracticeSessionHomeWidgetRenderer : ContentItemRenderer
{
    public const float Height = 220;

    private const int TileCount = 4;
    private const float Gap = 10;

    /// <summary>From this height of the card on, there is more space between its parts.</summary>
    private const float SpaciousHeight = 260;

    private readonly SceneObject _body = new("Body") { RectNode.Fill(16) };

    private PracticeSessionHomeWidgetRenderer() { }

    private static PracticeSession TodaysSession =>
        CoreModelLocator.CoreModel.Value.PracticeSessionData.CurrentPracticeSession;

    private static IReadOnlyList<PracticeSessionTask> TodaysTasks => TodaysSession.Tasks ?? [];

    public static SceneObject Build()
    {
        PracticeSessionHomeWidgetRenderer widget = new();
        return new("Today's practice")
        {
            Anchored.Top(Height), new Group(), widget,
            new RoundedImage { Radius = UI.Cards.Radius, Shadow = Theme.Elevation("1") }, widget._body,
        };
    }

    /// <summary>Creates the JSON item that this card shows, from the current session.</summary>
    public static JsonNode RenderPracticeSession() => new PracticeSessionHomeItem
    {
        Id = "practice_session_homecard",
        Tasks = PracticeTaskCards.CreateItems(TodaysSession),
    }.ToJson();

    public override void Render(JsonNode json, IContentRenderingContext context)
    {
        // After a night, the page can open before the new tasks are there.
        if (TodaysTasks.Count > 0 && TodaysSession.Timestamp < Stage.Running.Clock.LocalNow.Date)
        {
            _body.ReplaceChildren(BuildTitle());
            return;
        }

        var (tasks, session) = (new PracticeSessionHomeItem(json).Tasks, TodaysTasks);
        var done = session.Count(static task => task.Completed);
        var isAllDone = session.Count > 0 && done == session.Count;
        var (top, bottom) = Rect.Height < SpaciousHeight ? (38, 60) : (48, 68);
        _body.ReplaceChildren(
            BuildTitle(),
            Progress.Dots(
                Anchored.TopRight(0, 7, 15 * Math.Max(TileCount, session.Count), 10), done,
                Math.Max(TileCount, session.Count)),
            new SceneObject("Tasks")
            {
                Anchored.Inside(0, top, 0, bottom), new HorizontalGroup { Spacing = Gap, ForceExpand = (true, true) },
                new NeverHigherThanWide(),
            }.With(Enumerable.Range(0, TileCount).Select(i =>
                i < tasks.Count ? PracticeCard_HomeWidget.Build(tasks[i], session)
                    : PracticeCard_HomeWidget.BuildLockedCard())),
            isAllDone ? Parts.Text("All done for today. See you tomorrow!", "Title 2", Anchored.Bottom(44),
                    "text-success-darker", HorizontalAlignment.Center, VerticalAlignment.Middle)
                : tasks.Count > 0 ? Buttons.Primary("Practise", OpenNextTask, Anchored.Bottom(44))
                : Buttons.Secondary("Go to your lessons", SelectLearn, Anchored.Bottom(44)));
    }

    private static SceneObject BuildTitle() => Parts.Text("Today's practice", "Title 1", Anchored.Top(24));

    /// <summary>Opens the first task that isn't done.</summary>
    private static void OpenNextTask()
    {
        HomePageAnalytics.OnPracticeWidgetSelected("practicepage");
        if (PracticeTaskCards.FindNextLink(TodaysSession) is { } next)
            RouterSingleton.PushUrl(next);
    }

    /// <summary>Opens the path, which then scrolls to the learner's module.</summary>
    internal static void SelectLearn()
    {
        CoreModelLocator.CoreModel.ContentVisitDataCursor()
            .Swap(static visits => visits with { LearnPageFirstLoad = false });
        HomePageAnalytics.OnPracticeWidgetSelected("learn");
        RouterSingleton.PushUrl(PathProgress.WholePathUrl);
    }

    /// <summary>Adds a margin above and below the tiles if their column is narrow, so that they aren't higher than
    /// wide.</summary>
    private sealed class NeverHigherThanWide : Component, ISizeListener
    {
        public void SizeChanged()
        {
            var width = (Rect.Width - (TileCount - 1) * Gap) / TileCount;
            var spare = Math.Max(0, Rect.Height - PracticeCard_HomeWidget.LabelHeight - width);
            Object.GetOrAdd<HorizontalGroup>().Padding = new(0, spare / 2);
        }

        protected override void EnableStep() => SizeChanged();
    }
}
