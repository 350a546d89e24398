using Tirro.UI;

namespace Tirro.Learn;

/// <summary>Draws a colour gradient behind a list of cards, and scrolls it with them.</summary>
internal sealed class GradientBackgroundGenerator : LifecycleBehaviour
{
    /// <summary>The distance over which one colour turns into the next.</summary>
    private const float BlendHeight = 120;

    private readonly RectNode _rect = Anchored.Top(0);
    private readonly RoundedImage _image = new();
    private readonly ScrollView _scrollView;
    private readonly ScrollFade? _edgeFade;

    /// <summary>The position of the gradient while the list is at its top.</summary>
    private Vector2 _restPosition;

    /// <param name="view">The scroll view with the cards.</param>
    /// <param name="edge">The edge at which the cards fade out. It gets the colour that is behind it.</param>
    public GradientBackgroundGenerator(ScrollView view, ScrollFade? edge = null)
    {
        _scrollView = view;
        _edgeFade = edge;
        Scene = new("Background")
        {
            RectNode.Fill(), new Mask(), new RoundedImage { Colour = Theme.Colour("surface-page") }, this,
            new SceneObject("Colours", active: false) { _rect, _image },
        };
    }

    public SceneObject Scene { get; }

    /// <summary>How far above the cards the gradient begins.</summary>
    public float HeaderHeight { get; set; }

    /// <summary>The token of the first colour.</summary>
    public string BaseColorToken { get; set; } = "surface-white";

    /// <summary>The opacity of the last colour.</summary>
    public float MinAlpha { get; init; } = 0.2f;

    /// <summary>The opacity of the first colour.</summary>
    public float MaxAlpha { get; init; } = 0.8f;

    public float TopPadding { get; init; }

    public float BottomPadding { get; init; }

    public float LeftPadding { get; init; }

    public float RightPadding { get; init; }

    /// <summary>Whether the gradient runs down the page. Otherwise it runs across.</summary>
    public bool UseVerticalGradient { get; init; } = true;

    /// <summary>Sets the colours. Without sections the background is plain.</summary>
    public void SetGradientSections(IReadOnlyList<GradientSection> sections, float height)
    {
        ClearBackground();
        if (sections.Count == 0)
            return;
        var totalHeight = Math.Max(height, _scrollView.Viewport.Height) + HeaderHeight;
        _image.Gradient = new(UseVerticalGradient ? 90 : 0, [.. GenerateMultiSectionGradient(sections).Select(stop =>
        {
            var at = Math.Min(1, stop.At / totalHeight);
            return new Gradient.Stop(at, stop.Colour.WithAlpha(MaxAlpha + at * (MinAlpha - MaxAlpha)));
        })]);
        _rect.SetOffsets(new(LeftPadding, BottomPadding - totalHeight), new(-RightPadding, -TopPadding));
        _restPosition = _rect.Position;
        _image.Object.Active = true;
        ScrollWithCards();
    }

    public void ClearBackground()
    {
        _image.Object.Active = false;
        _edgeFade?.Background = Theme.Colour("surface-page");
    }

    /// <summary>Fades out a copy of the current colours, so that the next ones can be set at once.</summary>
    public void FadeOut(float seconds)
    {
        if (!_image.Object.Active)
            return;
        Group group = new();
        SceneObject oldColours = new("Colours of the last page")
        {
            new RectNode
            {
                AnchorMin = _rect.AnchorMin, AnchorMax = _rect.AnchorMax, Pivot = _rect.Pivot,
                Position = _rect.Position, SizeDelta = _rect.SizeDelta,
            },
            group, new RoundedImage { Gradient = _image.Gradient },
        };
        Scene.Add(oldColours);
        group.TweenAlpha(0, seconds).Completed(oldColours.Destroy);
        // The edge already has the next colour.
        if (_edgeFade?.Object.GetOrAdd<Group>() is not { } edge)
            return;
        Stage.Running.Tweens.Kill(edge);
        edge.Alpha = 0;
        edge.TweenAlpha(1, seconds);
    }

    protected override void EnableStep()
    {
        base.EnableStep();
        SubscribeUntilDisable(_scrollView.Moved, _ => ScrollWithCards());
    }

    /// <summary>Creates the stops of the gradient, in units of height. Each colour continues until the next
    /// begins.</summary>
    private List<(float At, Colour Colour)> GenerateMultiSectionGradient(IReadOnlyList<GradientSection> sections)
    {
        List<(float At, Colour Colour)> stops = [(0, Theme.Colour(BaseColorToken))];
        foreach (var (beginsAt, colour) in sections)
        {
            if (stops.Count > 1)
                stops.Add((Math.Max(stops[^1].At, beginsAt + HeaderHeight - BlendHeight / 2), stops[^1].Colour));
            stops.Add((beginsAt + HeaderHeight + BlendHeight, colour));
        }

        return stops;
    }

    /// <summary>Moves the gradient with the cards, but not when the list is pulled beyond its top.</summary>
    private void ScrollWithCards()
    {
        _rect.Position = _restPosition + new Vector2(0, Math.Max(0, _scrollView.Content.Position.Y));
        if (!_image.Object.Active || _image.Gradient is not { } colours)
            return;
        _edgeFade?.Background = PageFrame.BlendWithBackground(
            colours.ColourAt((HeaderHeight + Math.Max(0, _scrollView.Content.Position.Y)) / _rect.Height));
    }
}
