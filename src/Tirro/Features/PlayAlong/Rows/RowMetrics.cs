namespace Tirro.PlayAlong;

/// <summary>The sizes of a song's rows, each of which is a bar, on one kind of screen.</summary>
/// <param name="ActiveHeight">The height of the row that is played.</param>
/// <param name="PassiveHeight">The height of the other rows.</param>
/// <param name="ActiveRadius">The corner radius of the row that is played.</param>
/// <param name="PassiveRadius">The corner radius of the other rows.</param>
/// <param name="FirstBeatX">The x of the first beat in a row.</param>
/// <param name="BeatLineHeight">How far the beats and chords are above the row.</param>
/// <param name="MarkerSize">The diameter of a chord's marker.</param>
/// <param name="SignSize">The size of a stroke's icon.</param>
/// <param name="LyricStyle">The text style of the lyrics.</param>
internal sealed record RowMetrics(
    float ActiveHeight, float PassiveHeight, float ActiveRadius, float PassiveRadius, float FirstBeatX,
    float BeatLineHeight, float MarkerSize, float SignSize, string LyricStyle)
{
    private static readonly RowMetrics Upright = new(60, 40, 18, 14, 26, 14, 34, 18, "Lyric portrait");
    private static readonly RowMetrics Wide = new(72, 48, 20, 16, 30, 16, 38, 20, "Lyric landscape");
    private static readonly RowMetrics Tablet = new(96, 64, 25, 20, 40, 22, 52, 26, "Lyric landscape");

    public static RowMetrics Current =>
        LayoutManager.IsCurrentLayoutCompatibleTo(LayoutType.TabletAny) ? Tablet
        : LayoutManager.IsCurrentLayoutCompatibleTo(LayoutType.PhoneLandscapeAny) ? Wide : Upright;

    /// <summary>Places something at an x on the line of beats and chords, above the row.</summary>
    public RectNode BuildRectOnBeatLine(float x, float size) => new()
    {
        Anchor = new(0, 1), Position = new(x, BeatLineHeight), SizeDelta = new(size),
    };
}
