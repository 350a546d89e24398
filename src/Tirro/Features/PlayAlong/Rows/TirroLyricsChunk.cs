using Tirro.UI;

namespace Tirro.PlayAlong;

/// A piece of a bar's text, which changes its colour when it has been sung.
internal sealed class TirroLyricsChunk
{
    private static readonly Colour Ahead = Looks.Colour("grey/700");
    private static readonly Colour Over = Looks.Colour("text-on-action");

    private readonly TextLabel _text;
    private readonly RectNode _place = new() { AnchorMin = new(0, 0), AnchorMax = new(0, 1) };
    private readonly float _originalFontSize;

    public TirroLyricsChunk(string style)
    {
        _text = Parts.Label("", style, align: HorizontalAlignment.Center, vertical: VerticalAlignment.Middle);
        (_text.Wrap, _text.WithTags, _originalFontSize) = (false, false, _text.Size);
        Object = new("Words", active: false) { _place, _text };
        IsSung = false;
    }

    public SceneObject Object { get; }

    public string Text { get => _text.Text; set => _text.Text = value; }

    public float Width => _text.PreferredWidth;

    public bool IsSung { set => _text.Colour = value ? Over : Ahead; }

    /// In steps from the size that it has where there is room.
    public void ChangeFontSize(float delta) => _text.Size = _originalFontSize + delta;

    /// The middle; none hides it.
    public void MoveTo(float? x)
    {
        Object.Active = x is not null;
        if (x is null)
            return;
        _place.SizeDelta = new(Width, 0);
        _place.Position = new(x.Value, 0);
    }
}
