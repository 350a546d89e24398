namespace Tirro.PlayAlong;

/// <summary>Finds the largest type and the widest gaps with which the text of a bar has room.</summary>
internal static class TirroLyricsLayoutBuilder
{
    /// <summary>What part of the usual gap is left, and how much smaller the type is.</summary>
    private static readonly (int Part, float Smaller)[] Attempts = [(1, 0), (2, 0), (1, 1), (2, 1), (2, 2), (3, 2)];

    /// <summary>Where the bar begins and ends, and how wide its row is.</summary>
    public readonly record struct Room(float MeasureMinX, float MeasureMaxX, float DisplayWidth, float Space);

    /// <summary>Pieces without room are hidden.</summary>
    public static void Build(
        IReadOnlyList<TirroLyricsChunk> chunks, IReadOnlyList<IKaraokeContentLyric> lyrics, Room room)
    {
        var count = Math.Min(chunks.Count, lyrics.Count);
        TirroLyricsLayoutProcessor processor = new(count)
        {
            MeasureMinX = room.MeasureMinX, MeasureMaxX = room.MeasureMaxX,
        };
        for (var i = 0; i < count; i++)
            chunks[i].Text = lyrics[i].Text;
        foreach (var (part, smaller) in Attempts)
        {
            processor.Space = room.Space / part;
            processor.DisplayMinX = processor.Space / 2;
            processor.DisplayMaxX = room.DisplayWidth - processor.Space / 2;
            for (var i = 0; i < count; i++)
            {
                chunks[i].ChangeFontSize(-smaller);
                processor.SetChunk(i, lyrics[i].Position, chunks[i].Width);
            }

            if (processor.LayoutInitial(startFromLeftmost: false) || processor.LayoutInitial(startFromLeftmost: true))
                break;
        }

        processor.Distribute();
        for (var i = 0; i < chunks.Count; i++)
            chunks[i].MoveTo(i < count ? processor.PlaceOf(i) : null);
    }
}
