namespace Tirro.PlayAlong;

/// The words of one bar, on one line.
internal sealed class TirroKaraokeScrollingPlaybackLyrics
{
    /// What a bar has beyond them is not shown.
    private const int MaxChunks = 15;

    /// Between two words, as a part of the type's size.
    private const float Gap = 0.83f;

    private const float AlmostOver = 0.95f;

    private readonly TirroLyricsChunk[] _chunks;
    private readonly float _space;
    private IReadOnlyList<IKaraokeContentLyric> _lyrics = [];
    private int _sung;

    public TirroKaraokeScrollingPlaybackLyrics(RectNode place, string style)
    {
        _chunks = [.. Enumerable.Range(0, MaxChunks).Select(_ => new TirroLyricsChunk(style))];
        _space = Gap * Looks.Text(style).Size;
        Object = new("Lyrics") { place };
        foreach (var chunk in _chunks)
            Object.Add(chunk.Object);
    }

    public SceneObject Object { get; }

    /// Lays the words out between these places, of which the first is where the bar begins.
    public void Show(IReadOnlyList<IKaraokeContentLyric> lyrics, float barBeginning, float barEnding)
    {
        (_lyrics, _sung) = (lyrics, 0);
        foreach (var chunk in _chunks)
            chunk.IsSung = false;
        var width = Object.Rect.Width;
        TirroLyricsLayoutBuilder.Build(_chunks, lyrics, new(barBeginning, Math.Min(barEnding, width), width, _space));
    }

    /// The part of the bar that is over. What is sung stays so until other words come.
    public void SetPhase(float phase)
    {
        var count = phase > 0 ? Math.Min(_lyrics.Count, MaxChunks) : 0;
        while (_sung < count && (phase > AlmostOver || _lyrics[_sung].Position <= phase))
            _chunks[_sung++].IsSung = true;
    }
}
