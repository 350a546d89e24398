namespace Tirro.PlayAlong;

/// <summary>Lays out pieces of text on one line, each as near as possible to where it is sung. Positions are centres,
/// from the left edge of the line.</summary>
internal sealed class TirroLyricsLayoutProcessor
{
    private readonly Chunk[] _chunks;

    public TirroLyricsLayoutProcessor(int wordCount) => _chunks = new Chunk[wordCount];

    /// <summary>A piece of text, and where it is placed on the line.</summary>
    private struct Chunk
    {
        /// <summary>The centre of the piece.</summary>
        public float X;

        /// <summary>The centre that matches the time at which the piece is sung. There may be no space for it
        /// there.</summary>
        public float TargetX;

        public float Width;

        /// <summary>Whether there is no space for the piece.</summary>
        public bool IsHidden;
    }

    /// <summary>The x at which the bar begins.</summary>
    public required float MeasureMinX { get; init; }

    public required float MeasureMaxX { get; init; }

    /// <summary>The left end of the space for text.</summary>
    public float DisplayMinX { get; set; }

    /// <summary>The right end of the space for text.</summary>
    public float DisplayMaxX { get; set; }

    /// <summary>The minimum space between two pieces.</summary>
    public float Space { get; set; }

    /// <summary>Sets the width of a piece, and when it is sung, as a fraction of the bar.</summary>
    public void SetChunk(int index, float positionInMeasure, float width)
    {
        ref var chunk = ref _chunks[index];
        chunk.Width = width;
        chunk.TargetX = float.Lerp(MeasureMinX, MeasureMaxX, Math.Clamp(positionInMeasure, 0, 1));
    }

    /// <summary>Returns the centre of a piece; null if it doesn't fit.</summary>
    public float? XOf(int index) => _chunks[index].IsHidden ? null : _chunks[index].X;

    /// <summary>Puts the pieces one right behind the other, and returns whether all fit. The first one always
    /// does.</summary>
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
                chunk.X = startFromLeftmost || chunk.TargetX < leftmost ? leftmost
                    : Math.Min(chunk.TargetX, DisplayMaxX - half);
                continue;
            }

            chunk.X = _chunks[i - 1].X + _chunks[i - 1].Width / 2 + Space + half;
            chunk.IsHidden = chunk.X + half > DisplayMaxX;
            fits &= !chunk.IsHidden;
        }

        return fits;
    }

    /// <summary>Moves pieces to the right, towards where they are sung, beginning with the last.</summary>
    public void Distribute()
    {
        for (var i = _chunks.Length - 1; i >= 0; i--)
        {
            ref var chunk = ref _chunks[i];
            if (chunk.IsHidden)
                continue;
            var half = chunk.Width / 2;
            var end = DisplayMaxX;
            if (i + 1 < _chunks.Length)
                end = Math.Min(end, _chunks[i + 1].X - _chunks[i + 1].Width / 2 - Space);
            chunk.X = Math.Max(chunk.X, Math.Min(chunk.TargetX, end - half));
        }
    }

    /// <summary>Moves the pieces. Those that don't fit or aren't needed are hidden.</summary>
    public void ApplyLayout(IReadOnlyList<TirroLyricsChunk> chunks)
    {
        for (var i = 0; i < chunks.Count; i++)
            chunks[i].MoveTo(i < _chunks.Length ? XOf(i) : null);
    }
}
