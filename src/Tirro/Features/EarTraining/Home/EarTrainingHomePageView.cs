/*
 * Lays out the page once in the constructor, and refills the changing parts each time
 * ModelDidUpdate gets a model. That method writes the texts, replaces the topic chips and topic
 * buttons, and hands the level to the LevelCard, which decides whether to animate. Presses leave
 * the page through the delegates given to the constructor, apart from the links that use the
 * router directly. SetInitialLevel is meant to run before the first model, so that the card has a
 * level to animate from.
 */
using Orvo.UI.Visual;
using Tirro.UI;

namespace Tirro.EarTraining;

/// <summary>The home page: the learner's level, the next session, and all topics of the course.</summary>
internal sealed class EarTrainingHomePageView : ViewModelComponent<EarTrainingHomePage?>
{
    private const float ChipHeight = 32;

    private readonly LevelCard _level = new();
    private readonly TextLabel _nextSessionText = Parts.Label(
        "", "Caption 1", null, HorizontalAlignment.Right, VerticalAlignment.Middle);
    private readonly SceneObject _sessionTopicsContainer =
        new("Topics of the session") { new DynamicVariableGridLayout() };

    private readonly SceneObject _topicsProgressContainer = new("Topics")
    {
        new VerticalGroup { Spacing = 12, ForceExpand = (false, false) },
    };

    /// <summary>
    /// Kept in a field because its label and its disabled state change with each model.
    /// </summary>
    private readonly SceneObject _nextSessionButton;
    private readonly Action<string> _startTopic;

    /// <summary>
    /// Without a reset action the last row, with the button to start over, is inactive.
    /// </summary>
    public EarTrainingHomePageView(Action start, Action<string> startTopic, Action? reset)
    {
        // Only stored here, since the topic buttons that call it are built later, in
        // ModelDidUpdate.
        _startTopic = startTopic;
        _nextSessionButton = Buttons.Primary("Start Session", start, icon: "play");
        // The new object becomes this component's Object.
        _ = new SceneObject("Home", active: false)
        {
            RectNode.Fill(), this, PageFrame.Background(), PageFrame.TitleBar("Ear training", RouterSingleton.GoBack),
            PageFrame.Column(PageFrame.TitleHeight, 24, 16, _level.Object,
                Cards.Column("Next session", 12, new SceneObject("Title")
                {
                    new LayoutElement { Preferred = new(-1, 28) },
                    Parts.Text("Next session", "Heading 3", RectNode.Fill(), vertical: VerticalAlignment.Middle),
                    new SceneObject("Length") { RectNode.Fill(), _nextSessionText },
                }, _sessionTopicsContainer, _nextSessionButton),
                Rows.Card("Play it back", Rows.Link(
                    "microphone", "Play a tune back", static () => RouterSingleton.PushUrl(EchoPage.PageUrl))),
                Sections.Title("Topics"), _topicsProgressContainer,
                new SceneObject("End", active: reset is not null)
                {
                    new LayoutElement { Preferred = new(-1, Buttons.CardHeight) },
                }.With(
                    Buttons.Tertiary("Start over", () => reset?.Invoke(), Anchored.Middle(120, Buttons.CardHeight)))),
        };
    }

    /// <summary>Shows the current level without an animation. Later changes are animated from there.</summary>
    public void SetInitialLevel(LearnerCourse course)
    {
        // This must come before the update, which compares the level with MaxLevel to choose
        // between a partly filled and a full bar. A course of 8 topics starts at level 1 and gains
        // 1 for each, so its highest level is 9.
        _level.MaxLevel = course.Topics.Count + 1;
        _level.UpdateLevelImmediate(course.Level);
    }

    protected override void ModelDidUpdate(EarTrainingHomePage? home)
    {
        base.ModelDidUpdate(home);
        // Without a model the page keeps what it showed before.
        if (home is null)
            return;
        _nextSessionText.Text = $"{home.NextSessionQuestions} questions - {home.NextSessionTimeMinutes} mins";
        _nextSessionButton.GetBelow<TextLabel>()?.Text = $"Start Session {home.SessionNumber}";
        _nextSessionButton.GetOrAdd<SimpleButton>().Disabled = home.NextSessionQuestions == 0;
        // First throws if a name in NextSessionTopics has no topic of that name in Topics, so the
        // model must keep the two in step.
        Fill(_sessionTopicsContainer, home.NextSessionTopics.Select(
            name => BuildChip(home.Topics.First(topic => topic.Name == name))));
        Fill(_topicsProgressContainer, home.Topics.Select(topic => TopicButton.Build(topic, _startTopic)));
        _level.Show(home.Level);
    }

    private static void Fill(SceneObject list, IEnumerable<SceneObject> items)
    {
        // The copy is needed because destroying a child can change the list that the loop would
        // otherwise walk through. The old items go first, so that a second model doesn't add its
        // items to those of the first.
        foreach (var old in list.Children.ToArray())
            old.DestroyNow();
        list.With(items);
    }

    private static SceneObject BuildChip(EarTrainingTopic topic) => new(topic.Name)
    {
        new LayoutElement { Preferred = new(-1, ChipHeight) },
        new RoundedImage { Radius = CornerRadius.Capsule, Colour = topic.Color },
        new HorizontalGroup { Padding = new(14, 0), Alignment = new(0.5f, 0.5f) },
        new SceneObject("Text") { Parts.Label(topic.Name, "Button 2", "white/default") },
    };
}
