namespace Tirro.PlayAlong;

/// <summary>Finds the largest font and the widest gaps with which a bar's lyrics fit on the line.</summary>
internal sealed class TirroLyricsLayoutBuilder
{
    /// <summary>The layouts that are tried until the lyrics fit: what the usual gap is divided by, and by how much the
    /// font shrinks.</summary>
    private static readonly (int GapDivisor, float FontReduction)[] Attempts =
        [(1, 0), (2, 0), (1, 1), (2, 1), (2, 2), (3, 2)];

    private readonly IReadOnlyList<TirroLyricsChunk> _chunks;
    private readonly IReadOnlyList<IKaraokeContentLyric> _lyrics;
    private readonly TirroLyricsLayoutProcessor _processor;
    private readonly float _displayWidth;
    private readonly float _usualGap;
    private readonly int _count;

    /// <param name="chunks">The labels for the pieces of text.</param>
    /// <param name="lyrics">The pieces of text.</param>
    /// <param name="measureMinX">The x at which the measure begins on the line.</param>
    /// <param name="measureMaxX">The x at which the measure ends.</param>
    /// <param name="displayWidth">The width of the line.</param>
    /// <param name="usualGap">The space between two pieces if there is enough.</param>
    public TirroLyricsLayoutBuilder(
        IReadOnlyList<TirroLyricsChunk> chunks, IReadOnlyList<IKaraokeContentLyric> lyrics, float measureMinX,
        float measureMaxX, float displayWidth, float usualGap)
    {
        _chunks = chunks;
        _lyrics = lyrics;
        _displayWidth = displayWidth;
        _usualGap = usualGap;
        _count = Math.Min(chunks.Count, lyrics.Count);
        _processor = new(_count) { MeasureMinX = measureMinX, MeasureMaxX = measureMaxX };
    }

    /// <summary>Lays out the lyrics. Pieces that don't fit are hidden.</summary>
    public void Build()
    {
        UpdateChunks();
        foreach (var (gapDivisor, fontReduction) in Attempts)
        {
            _processor.Space = _usualGap / gapDivisor;
            _processor.DisplayMinX = _processor.Space / 2;
            _processor.DisplayMaxX = _displayWidth - _processor.Space / 2;
            ChangeLyricsChunksFontSize(-fontReduction);
            if (_processor.LayoutInitial(startFromLeftmost: false) || _processor.LayoutInitial(startFromLeftmost: true))
                break;
        }

        _processor.Distribute();
        _processor.ApplyLayout(_chunks);
    }

    private void UpdateChunks()
    {
        for (var i = 0; i < _count; i++)
            _chunks[i].Text = _lyrics[i].Text;
    }

    /// <summary>Sets the font size, relative to the original one.</summary>
    private void ChangeLyricsChunksFontSize(float delta)
    {
        for (var i = 0; i < _count; i++)
        {
            _chunks[i].FontSize = _chunks[i].OriginalFontSize + delta;
            _processor.SetChunk(i, _lyrics[i].Position, _chunks[i].Width);
        }
    }
}
