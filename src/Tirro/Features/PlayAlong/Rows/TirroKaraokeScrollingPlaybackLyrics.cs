using Tirro.UI;

namespace Tirro.PlayAlong;

/// <summary>The lyrics of one bar, on one line.</summary>
internal sealed class TirroKaraokeScrollingPlaybackLyrics
{
    /// <summary>The maximum number of pieces of lyrics in a bar. Further ones aren't shown.</summary>
    public const int MaxChunks = 15;

    /// <summary>The colour of lyrics that are still to come.</summary>
    public const string LyricsColorActive = "grey/700";

    /// <summary>The colour of lyrics that were sung.</summary>
    public const string LyricsColorInactive = "text-on-action";

    /// <summary>The usual space between two words, relative to the font size.</summary>
    private const float Gap = 0.83f;

    private readonly TirroLyricsChunk[] _chunks;
    private readonly float _space;

    public TirroKaraokeScrollingPlaybackLyrics(float height, float margin, string style)
    {
        _chunks = [.. Enumerable.Range(0, MaxChunks).Select(_ => new TirroLyricsChunk(style))];
        _space = Gap * Theme.Text(style).Size;
        Ahead = new SceneObject("Lyrics") { Anchored.Bottom(height, margin: margin) }
            .With(_chunks.Select(static chunk => chunk.Ahead));
        // The sung lyrics stand at the same x. Their parent is only as wide as the played part, and hides the rest.
        Sung = new SceneObject("Sung lyrics")
        {
            new RectNode
            {
                Anchor = Vector2.Zero, Pivot = Vector2.Zero, Position = new(margin, 0), SizeDelta = new(0, height),
            },
        }.With(_chunks.Select(static chunk => chunk.Sung));
    }

    /// <summary>The lyrics in dark letters, for the part of the bar that is still to come.</summary>
    public SceneObject Ahead { get; }

    /// <summary>The same lyrics in light letters, for the part of the bar that was played.</summary>
    public SceneObject Sung { get; }

    /// <summary>The x at which the bar begins on the line.</summary>
    public float BarBeginningPosition { get; set; }

    public float BarEndingPosition { get; set; }

    public IReadOnlyList<IKaraokeContentLyric> Content { set => LayoutChunks(value); }

    private void LayoutChunks(IReadOnlyList<IKaraokeContentLyric> lyrics)
    {
        var width = Ahead.Rect.Width;
        new TirroLyricsLayoutBuilder(
            _chunks, lyrics, BarBeginningPosition, Math.Min(BarEndingPosition, width), width, _space).Build();
    }
}
