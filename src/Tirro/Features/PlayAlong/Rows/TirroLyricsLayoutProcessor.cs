namespace Tirro.PlayAlong;

/// <summary>Places pieces of text on one line, each as near as possible to where it is sung. Lengths are seen from the
/// left edge of the line, and a place is the middle of a piece.</summary>
internal sealed class TirroLyricsLayoutProcessor
{
    private readonly Chunk[] _chunks;

    public TirroLyricsLayoutProcessor(int wordCount) => _chunks = new Chunk[wordCount];

    private struct Chunk
    {
        /// <summary>The middle of the piece, and what it is to be by its time.</summary>
        public float X;
        public float Wanted;

        public float Width;

        /// <summary>There is no room for it.</summary>
        public bool IsOut;
    }

    /// <summary>Where the bar begins and ends.</summary>
    public required float MeasureMinX { get; init; }

    public required float MeasureMaxX { get; init; }

    public float DisplayMinX { get; set; }

    public float DisplayMaxX { get; set; }

    /// <summary>Between two pieces.</summary>
    public float Space { get; set; }

    public void SetChunk(int index, float positionInMeasure, float width)
    {
        ref var chunk = ref _chunks[index];
        chunk.Width = width;
        chunk.Wanted = float.Lerp(MeasureMinX, MeasureMaxX, Math.Clamp(positionInMeasure, 0, 1));
    }

    /// <summary>The middle of a piece, or none if it has no room.</summary>
    public float? XOf(int index) => _chunks[index].IsOut ? null : _chunks[index].X;

    /// <summary>Puts one right behind the other. Tells whether all have room; the first one always has.</summary>
    public bool LayoutInitial(bool startFromLeftmost)
    {
        var fits = true;
        for (var i = 0; i < _chunks.Length; i++)
        {
            ref var chunk = ref _chunks[i];
            var half = chunk.Width / 2;
            if (i == 0)
            {
                var leftmost = DisplayMinX + half;
                chunk.X = startFromLeftmost || chunk.Wanted < leftmost ? leftmost
                    : Math.Min(chunk.Wanted, DisplayMaxX - half);
                continue;
            }

            chunk.X = _chunks[i - 1].X + _chunks[i - 1].Width / 2 + Space + half;
            chunk.IsOut = chunk.X + half > DisplayMaxX;
            fits &= !chunk.IsOut;
        }

        return fits;
    }

    /// <summary>Moves pieces to the right, towards their time, the last one first.</summary>
    public void Distribute()
    {
        for (var i = _chunks.Length - 1; i >= 0; i--)
        {
            ref var chunk = ref _chunks[i];
            if (chunk.IsOut)
                continue;
            var half = chunk.Width / 2;
            var end = DisplayMaxX;
            if (i + 1 < _chunks.Length)
                end = Math.Min(end, _chunks[i + 1].X - _chunks[i + 1].Width / 2 - Space);
            chunk.X = Math.Max(chunk.X, Math.Min(chunk.Wanted, end - half));
        }
    }

    /// <summary>Hides what has no room, and pieces that the bar doesn't need.</summary>
    public void ApplyLayout(IReadOnlyList<TirroLyricsChunk> chunks)
    {
        for (var i = 0; i < chunks.Count; i++)
            chunks[i].MoveTo(i < _chunks.Length ? XOf(i) : null);
    }
}
