using Tirro.UI;

namespace Tirro.Practice;

/// <summary>The layout of a strumming page: in one column, or on a wide screen with the picture beside it. Hidden parts
/// take no space.</summary>
internal sealed class StrumLayout : Component, ISizeChanged
{
    public const float PanelHeight = 152;

    private const float Gap = 16;
    private const float Edge = PageFrame.Margin;
    private const float Width = 412 - 2 * Edge;
    private const float TimeHeight = 36;

    /// <summary>The space below the time, if the screen is high enough.</summary>
    private const float SpaceBelowTime = 62;

    /// <summary>The height of a usual phone, on which there is the full space below the time.</summary>
    private const float UsualHeight = 892;

    /// <summary>From this height on, a wide screen has one bar along its whole lower edge.</summary>
    private const float LargeHeight = 600;

    /// <summary>The maximum height of the pattern, relative to the screen.</summary>
    private const float MaxRowShare = 0.2f;

    /// <summary>The height of a song's tabs, below the title.</summary>
    public float Top { get; init; }
    /// <summary>The space to leave free above the panel.</summary>
    public float Bottom { get; init; }

    public RectNode Head { get; } = EmptyRect();
    public RectNode Sections { get; } = EmptyRect();
    public RectNode Pattern { get; } = EmptyRect();
    public RectNode Picture { get; } = EmptyRect();
    public RectNode Time { get; } = EmptyRect();
    public RectNode Panel { get; } = EmptyRect();

    public bool HasSections { get; set => Set(ref field, value); }

    public bool HasTime { get; set => Set(ref field, value); }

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

    private static RectNode EmptyRect() => Anchored.At(0, 0, 0, 0);

    private static void SetRect(RectNode rect, float x, float y, float width, float height)
    {
        rect.Position = new(x, -y);
        rect.SizeDelta = new(width, height);
    }

    private void Set(ref bool field, bool value)
    {
        field = value;
        SizeChanged();
    }

    private void LayOutInColumn(float width, float height)
    {
        var inner = width - 2 * Edge;
        var y = PageFrame.TitleHeight + 4 + Top;
        var bottom = height - PanelHeight - Bottom;
        SetRect(Head, 0, 0, width, PageFrame.TitleHeight);
        SetRect(Panel, 0, height - PanelHeight, width, PanelHeight);
        SetRect(Sections, Edge, y, inner, Segments.Height);
        if (HasSections)
            y += Segments.Height + Gap;
        var row = Math.Min(StrumRow.Height * inner / Width, MaxRowShare * height);
        SetRect(Pattern, Edge, y, inner, row);
        y += row + Gap;
        if (HasTime)
        {
            bottom -= Math.Clamp(SpaceBelowTime + height - UsualHeight, 8, SpaceBelowTime) + TimeHeight;
            SetRect(Time, Edge, bottom, inner, TimeHeight);
        }

        SetRect(Picture, Edge, y, inner, bottom - Gap - y);
    }

    private void LayOutSideBySide(float width, float height)
    {
        var half = width / 2;
        var isLarge = height >= LargeHeight;
        var bottom = height - PanelHeight;
        var inner = half - 2 * Edge;
        SetRect(Head, 0, 0, half, PageFrame.TitleHeight);
        SetRect(Panel, 0, bottom, isLarge ? width : half, PanelHeight);
        SetRect(Sections, half + Edge, Gap, inner, Segments.Height);
        var top = HasSections ? Gap + Segments.Height + Gap : Gap;
        SetRect(Picture, half + Edge, top, inner, (isLarge ? bottom : height) - Gap - top);
        // The pattern and the time are centred together in the space that is left.
        top = PageFrame.TitleHeight + Top;
        var time = HasTime ? TimeHeight + Gap : 0;
        var row = Math.Min(StrumRow.Height * inner / Width, bottom - Bottom - top - time - Gap);
        var y = top + (bottom - Bottom - top - row - time) / 2;
        SetRect(Pattern, Edge, y, inner, row);
        var wide = row * Width / StrumRow.Height;
        SetRect(Time, (half - wide) / 2, y + row + Gap, wide, TimeHeight);
    }
}
