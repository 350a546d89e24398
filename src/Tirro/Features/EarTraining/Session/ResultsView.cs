/*
 * Builds the results page once, hidden, and refills it for each session. The constructor creates
 * the header, an empty list of rows and the buttons, and keeps the labels, ring and icon whose
 * content changes. Show then writes into these and replaces the rows, which ResultRow formats and
 * builds. The same page also serves as the question whether to repeat the session, with other
 * words on the same two buttons. Show doesn't activate the page, so Object must be made active
 * separately.
 */
using Tirro.UI;

namespace Tirro.EarTraining;

/// <summary>The results of a session: the share of right answers, and the change in each topic.</summary>
internal sealed class ResultsView
{
    /// <summary>
    /// The ring, title and text have fixed tops within it. The text is the lowest and ends at 256 +
    /// 48 = 304, so a smaller height needs new positions.
    /// </summary>
    private const float HeaderHeight = 316;
    private const float RingSize = 136;
    private const float Radius = 32;

    private readonly Ring _ring = new() { Thickness = 12, Colour = Theme.Colour("accent1") };
    private readonly TextLabel _total = BuildCentredText("Number 2");
    private readonly TextLabel _title = BuildCentredText("Heading 1");
    private readonly TextLabel _text = BuildCentredText("Body 1", VerticalAlignment.Top);
    private readonly SceneObject _rows;
    private readonly SceneObject _primaryButton;
    private readonly SceneObject _secondaryButton;
    private readonly TextLabel _primaryText;
    private readonly TextLabel _secondaryText;
    private readonly Icon _replayIcon;

    /// <summary>
    /// The actions are bound once and aren't told which wording is shown. Primary means either
    /// ending or restarting, and secondary either trying again or cancelling, so the caller has to
    /// remember the mode it passed to Show.
    /// </summary>
    public ResultsView(Action primary, Action secondary, Action close)
    {
        _rows = new("Rows") { new VerticalGroup { Spacing = 12, ForceExpand = (true, false) } };
        _primaryButton = Buttons.Primary("End Session", primary);
        _secondaryButton = Buttons.Secondary("Try again", secondary, icon: "replay");
        _primaryText = _primaryButton.GetBelow<TextLabel>()!;
        _secondaryText = _secondaryButton.GetBelow<TextLabel>()!;
        _replayIcon = _secondaryButton.GetBelow<Icon>()!;
        // The flexible space takes the height that is left over, which keeps the buttons at the
        // bottom when there are few rows.
        Object = new("Results", active: false)
        {
            RectNode.Fill(), PageFrame.Background(),
            PageFrame.Column(new ReadingWidth { Bottom = 52 }, 0, 12, BuildHeaderBackground(), BuildHeaderContent(),
                Sections.Title("What moved"),
                _rows,
                new SceneObject("Space") { new LayoutElement { Preferred = new(-1, 12), Flexible = new(-1, 1) } },
                _primaryButton, _secondaryButton).With(new FillViewHeight()),
            Buttons.Back(close, icon: "close", colour: "white/default"),
        };
    }

    public SceneObject Object { get; }

    /// <summary>Shows the share of right answers and the change in each topic, or asks whether to repeat the
    /// session.</summary>
    public void Show(
        bool isAskingToRetry, float correctShare, IEnumerable<(EarTrainingSessionResultRow Row, Colour Colour)> topics)
    {
        _ring.Amount = correctShare;
        _total.Text = ResultRow.Format(new("Correct Answers", correctShare, TrendFormat: false));
        // Asking to retry comes first, whatever the share. Otherwise a share of 0.6 still earns
        // the praise, and 0.59 doesn't.
        _title.Text = isAskingToRetry ? "Once more?" : correctShare >= 0.6f ? "Well heard!" : "Your ears are warm now";
        _text.Text = isAskingToRetry ? "The same questions, from the first one. What you learned stays."
            : "Correct Answers";
        _primaryText.Text = isAskingToRetry ? "Restart session" : "End Session";
        _secondaryText.Text = isAskingToRetry ? "Cancel" : "Try again";
        _replayIcon.Object.Active = !isAskingToRetry;
        // The rows are copied to an array first, since destroying one changes the collection. They
        // go at once, before the new ones are added.
        foreach (var old in _rows.Children.ToArray())
            old.DestroyNow();
        _rows.With(topics.Select(static topic => ResultRow.Build(topic.Row, topic.Colour)));
    }

    private static TextLabel BuildCentredText(string style, VerticalAlignment vertical = VerticalAlignment.Middle) =>
        Parts.Label("", style, "white/default", HorizontalAlignment.Center, vertical);

    /// <summary>The background of the header over the full width. Its upper corners are outside of the
    /// screen.</summary>
    private static SceneObject BuildHeaderBackground() => new("Colours")
    {
        Anchored.Top(HeaderHeight + Radius, -Radius), new LayoutElement { Ignored = true },
        new RoundedImage { Radius = Radius, Gradient = Theme.Gradient("skill gradient") }, new Mask { Radius = Radius },
        new SceneObject("Ornament") { Anchored.Middle(0, 0, 0, -15) }.With(Parts.Rosette(
            0, 0, 1, 0.14f, (158, 6), (192, 15), (228, 6), (262, 15), (298, 6), (332, 15), (368, 6), (402, 15))),
    };

    /// <summary>
    /// The layout ignores the background, so this object reserves the space for both. The
    /// background is 348 high but begins 32 above the top, so it ends at 316, and 6 remain below
    /// it.
    /// </summary>
    private SceneObject BuildHeaderContent() => new("Header")
    {
        new LayoutElement { Preferred = new(-1, HeaderHeight + 6) },
        new SceneObject("Ring")
        {
            Anchored.Top(RingSize, 59),
            new SceneObject("Track")
            {
                Anchored.Middle(RingSize, RingSize),
                new Ring { Thickness = 12, Colour = Colour.White.WithAlpha(0.25f) },
                new SceneObject("Done") { RectNode.Fill(), _ring },
                new SceneObject("Total") { RectNode.Fill(), _total },
            },
        },
        new SceneObject("Title") { Anchored.Top(36, 219), _title },
        new SceneObject("Text") { Anchored.Top(48, 256), _text },
    };
}
