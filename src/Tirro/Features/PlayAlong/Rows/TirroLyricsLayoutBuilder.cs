namespace Tirro.PlayAlong;

/// <summary>Finds the largest type and the widest gaps with which the text of a bar has room.</summary>
internal sealed class TirroLyricsLayoutBuilder
{
    /// <summary>What part of the usual gap is left, and how much smaller the type is.</summary>
    private static readonly (int Part, float Smaller)[] Attempts = [(1, 0), (2, 0), (1, 1), (2, 1), (2, 2), (3, 2)];

    private readonly IReadOnlyList<TirroLyricsChunk> _chunks;
    private readonly IReadOnlyList<IKaraokeContentLyric> _lyrics;
    private readonly TirroLyricsLayoutProcessor _processor;
    private readonly float _displayWidth;
    private readonly float _space;
    private readonly int _count;

    /// <summary>The measure begins and ends at these places of a line that is so wide.</summary>
    public TirroLyricsLayoutBuilder(
        IReadOnlyList<TirroLyricsChunk> chunks, IReadOnlyList<IKaraokeContentLyric> lyrics, float measureMinX,
        float measureMaxX, float displayWidth, float space)
    {
        _chunks = chunks;
        _lyrics = lyrics;
        _displayWidth = displayWidth;
        _space = space;
        _count = Math.Min(chunks.Count, lyrics.Count);
        _processor = new(_count) { MeasureMinX = measureMinX, MeasureMaxX = measureMaxX };
    }

    /// <summary>Pieces without room are hidden.</summary>
    public void Build()
    {
        UpdateChunks();
        foreach (var (part, smaller) in Attempts)
        {
            _processor.Space = _space / part;
            _processor.DisplayMinX = _processor.Space / 2;
            _processor.DisplayMaxX = _displayWidth - _processor.Space / 2;
            ChangeLyricsChunksFontSize(-smaller);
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

    /// <summary>In steps from the size that they have where there is room.</summary>
    private void ChangeLyricsChunksFontSize(float delta)
    {
        for (var i = 0; i < _count; i++)
        {
            _chunks[i].FontSize = _chunks[i].OriginalFontSize + delta;
            _processor.SetChunk(i, _lyrics[i].Position, _chunks[i].Width);
        }
    }
}
