using Tirro.UI;

namespace Tirro.Learning;

/// <summary>The colours behind a list, which blend into one another. They move along with its cards.</summary>
internal sealed class GradientBackgroundGenerator : LifecycleBehaviour
{
    private const float Blend = 120;

    private readonly RectNode _place = Place.Top(0);
    private readonly RoundedImage _look = new();
    private readonly ScrollView _view;
    private readonly float _head;
    private readonly RoundedImage _edge = new() { TakesHits = false };
    private Vector2 _atRest;
    private Colour _atEdge;

    /// <param name="view">Moves the cards.</param>
    /// <param name="head">So far above them the colours begin.</param>
    public GradientBackgroundGenerator(ScrollView view, float head)
    {
        (_view, _head) = (view, head);
        Scene = new("Ground")
        {
            RectNode.Fill(), new Mask(), new RoundedImage { Colour = Looks.Colour("surface-page") }, this,
            new SceneObject("Colours", active: false) { _place, _look },
        };
        Edge = new("Edge", active: false) { Place.Top(8, head), _edge };
    }

    public SceneObject Scene { get; }

    /// <summary>Lies above the cards, which fade out there into the colour behind them.</summary>
    public SceneObject Edge { get; }

    /// <summary>What the colours begin with.</summary>
    public string BaseColorToken { get; init; } = "surface-white";

    /// <summary>How much is seen of the last colour.</summary>
    public float MinAlpha { get; init; } = 0.2f;

    /// <summary>How much is seen of the first one.</summary>
    public float MaxAlpha { get; init; } = 0.8f;

    public float TopPadding { get; init; }

    public float BottomPadding { get; init; }

    public float LeftPadding { get; init; }

    public float RightPadding { get; init; }

    /// <summary>Otherwise the colours stand beside one another.</summary>
    public bool UseVerticalGradient { get; init; } = true;

    /// <summary>Without any the page is plain.</summary>
    public void SetGradientSections(IReadOnlyList<GradientSection> sections, float height)
    {
        ClearBackground();
        if (sections.Count == 0)
            return;
        var whole = Math.Max(height, _view.Viewport.Height) + _head;
        _look.Gradient = new(UseVerticalGradient ? 90 : 0, [.. GenerateMultiSectionGradient(sections).Select(stop =>
        {
            var at = Math.Min(1, stop.At / whole);
            return new Gradient.Stop(at, stop.Colour.WithAlpha(MaxAlpha + at * (MinAlpha - MaxAlpha)));
        })]);
        _place.SetOffsets(new(LeftPadding, BottomPadding - whole), new(-RightPadding, -TopPadding));
        _atRest = _place.Position;
        _look.Object.Active = Edge.Active = true;
        Follow();
    }

    public void ClearBackground() => _look.Object.Active = Edge.Active = false;

    protected override void EnableStep()
    {
        base.EnableStep();
        SubscribeUntilDisable(_view.Moved, _ => Follow());
    }

    /// <summary>Each colour goes on to where the next one begins.</summary>
    private List<(float At, Colour Colour)> GenerateMultiSectionGradient(IReadOnlyList<GradientSection> sections)
    {
        List<(float At, Colour Colour)> stops = [(0, Looks.Colour(BaseColorToken))];
        foreach (var (beginsAt, colour) in sections)
        {
            if (stops.Count > 1)
                stops.Add((Math.Max(stops[^1].At, beginsAt + _head - Blend / 2), stops[^1].Colour));
            stops.Add((beginsAt + _head + Blend, colour));
        }

        return stops;
    }

    /// <summary>Pulled beyond its edge the page has no gap there.</summary>
    private void Follow()
    {
        _place.Position = _atRest + new Vector2(0, Math.Max(0, _view.Content.Position.Y));
        if (!Edge.Active || _look.Gradient is not { } colours)
            return;
        var ground = colours.At((_head + Math.Max(0, _view.Content.Position.Y)) / _place.Height);
        var seen = Colour.Blend(Looks.Colour("surface-page"), ground.WithAlpha(1), ground.A);
        if (seen == _atEdge)
            return;
        _atEdge = seen;
        _edge.Gradient = PageFrame.Fading(seen);
    }
}
