using Tirro.UI;

namespace Tirro.PlayAlong;

/// <summary>A piece of a bar's lyrics, drawn dark on the bar and white on the part that was played.</summary>
internal sealed class TirroLyricsChunk
{
    private readonly TextLabel _ahead;
    private readonly TextLabel _sung;

    public TirroLyricsChunk(string style)
    {
        _ahead = BuildText(style, TirroKaraokeScrollingPlaybackLyrics.LyricsColorActive);
        _sung = BuildText(style, TirroKaraokeScrollingPlaybackLyrics.LyricsColorInactive);
        OriginalFontSize = _ahead.Size;
        Ahead = BuildPiece(_ahead);
        Sung = BuildPiece(_sung);
    }

    public SceneObject Ahead { get; }

    public SceneObject Sung { get; }

    public string Text { get => _ahead.Text; set => _ahead.Text = _sung.Text = value; }

    public float Width => _ahead.PreferredWidth;

    /// <summary>The font size of the style, which is used if there is enough space.</summary>
    public float OriginalFontSize { get; }

    public float FontSize { get => _ahead.Size; set => _ahead.Size = _sung.Size = value; }

    /// <summary>Moves the centre to an x; null hides the piece.</summary>
    public void MoveTo(float? x)
    {
        foreach (var piece in new[] { Ahead, Sung })
        {
            piece.Active = x is not null;
            if (x is null)
                continue;
            piece.Rect.SizeDelta = new(Width, 0);
            piece.Rect.Position = new(x.Value, 0);
        }
    }

    private static TextLabel BuildText(string style, string colour)
    {
        var label = Parts.Label("", style, colour, HorizontalAlignment.Center, VerticalAlignment.Middle);
        label.Wrap = false;
        label.WithTags = false;
        return label;
    }

    private static SceneObject BuildPiece(TextLabel label) => new("Words", active: false)
    {
        new RectNode { AnchorMin = Vector2.Zero, AnchorMax = new(0, 1) }, label,
    };
}
