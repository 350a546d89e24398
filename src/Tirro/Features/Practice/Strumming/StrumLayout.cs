using Tirro.UI;

namespace Tirro.Practice;

/// <summary>Lays out a strumming page: in one column, or on a wide screen with the picture beside the rest. Hidden
/// parts take no space.</summary>
internal sealed class StrumLayout : Component, ISizeListener
{
    public const float PanelHeight = 152;

    private const float Gap = 16;
    private const float SideMargin = PageFrame.Margin;
    private const float Width = 412 - 2 * SideMargin;
    private const float TimeHeight = 36;

    /// <summary>The space below the time, if the screen is high enough.</summary>
    private const float SpaceBelowTime = 62;

    /// <summary>The height of a usual phone, on which there is the full space below the time.</summary>
    private const float UsualHeight = 892;

    /// <summary>From this height on, a wide screen has one bar along its whole lower edge.</summary>
    private const float LargeHeight = 600;

    /// <summary>The maximum height of the pattern, relative to the screen.</summary>
    private const float MaxRowShare = 0.2f;

    /// <summary>The height to leave free below the title, for a song's tabs.</summary>
    public float Top { get; init; }

    /// <summary>The height to leave free above the panel.</summary>
    public float Bottom { get; set => SetAndUpdate(ref field, value); }

    public RectNode Head { get; } = CreateRect();
    public RectNode Sections { get; } = CreateRect();
    public RectNode Pattern { get; } = CreateRect();
    public RectNode Picture { get; } = CreateRect();
    public RectNode Time { get; } = CreateRect();
    public RectNode Panel { get; } = CreateRect();

    public bool HasSections { get; set => SetAndUpdate(ref field, value); }

    public bool HasTime { get; set => SetAndUpdate(ref field, value); }

    public void SizeChanged()
    {
        var width = Rect.Size.X;
        var height = Rect.Size.Y;
        if (width > height)
            LayOutSideBySide(width, height);
        else
            LayOutInColumn(width, height);
    }

    protected override void EnableStep() => SizeChanged();

    private static RectNode CreateRect() => Anchored.TopLeft(0, 0, 0, 0);

    private static void SetRect(RectNode rect, float x, float y, float width, float height)
    {
        rect.Position = new(x, -y);
        rect.SizeDelta = new(width, height);
    }

    private void SetAndUpdate<T>(ref T field, T value)
    {
        field = value;
        SizeChanged();
    }

    private void LayOutInColumn(float width, float height)
    {
        var innerWidth = width - 2 * SideMargin;
        var y = PageFrame.TitleHeight + 4 + Top;
        var bottom = height - PanelHeight - Bottom;
        SetRect(Head, 0, 0, width, PageFrame.TitleHeight);
        SetRect(Panel, 0, height - PanelHeight, width, PanelHeight);
        SetRect(Sections, SideMargin, y, innerWidth, Segments.Height);
        if (HasSections)
            y += Segments.Height + Gap;
        var rowHeight = Math.Min(StrumRow.Height * innerWidth / Width, MaxRowShare * height);
        SetRect(Pattern, SideMargin, y, innerWidth, rowHeight);
        y += rowHeight + Gap;
        if (HasTime)
        {
            bottom -= Math.Clamp(SpaceBelowTime + height - UsualHeight, 8, SpaceBelowTime) + TimeHeight;
            SetRect(Time, SideMargin, bottom, innerWidth, TimeHeight);
        }

        SetRect(Picture, SideMargin, y, innerWidth, bottom - Gap - y);
    }

    private void LayOutSideBySide(float width, float height)
    {
        var half = width / 2;
        var isLarge = height >= LargeHeight;
        var bottom = height - PanelHeight;
        var innerWidth = half - 2 * SideMargin;
        SetRect(Head, 0, 0, half, PageFrame.TitleHeight);
        SetRect(Panel, 0, bottom, isLarge ? width : half, PanelHeight);
        SetRect(Sections, half + SideMargin, Gap, innerWidth, Segments.Height);
        var top = HasSections ? Gap + Segments.Height + Gap : Gap;
        SetRect(Picture, half + SideMargin, top, innerWidth, (isLarge ? bottom : height) - Gap - top);
        // The pattern and the time are centred together in the space that is left.
        top = PageFrame.TitleHeight + Top;
        var time = HasTime ? TimeHeight + Gap : 0;
        var rowHeight = Math.Min(StrumRow.Height * innerWidth / Width, bottom - Bottom - top - time - Gap);
        var y = top + (bottom - Bottom - top - rowHeight - time) / 2;
        SetRect(Pattern, SideMargin, y, innerWidth, rowHeight);
        var rowWidth = rowHeight * Width / StrumRow.Height;
        SetRect(Time, (half - rowWidth) / 2, y + rowHeight + Gap, rowWidth, TimeHeight);
    }
}
