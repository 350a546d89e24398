namespace Tirro.UI;

/// <summary>Sets the margins of its object's group, so that lines are short enough to read on a wide screen.</summary>
public sealed class ReadingWidth : Component, ISizeListener
{
    public const float FormWidth = 560;

    public float MaxWidth { get; init; } = FormWidth;

    public float Top { get; init; } = 4;

    public float Bottom
    {
        get;
        set
        {
            field = value;
            if (ActiveAndEnabled)
                UpdateMargins();
        }
    }

    /// <summary>The margin on pages that aren't wider than <see cref="MaxWidth"/>.</summary>
    public float Margin
    {
        get;
        set
        {
            field = value;
            if (ActiveAndEnabled)
                UpdateMargins();
        }
    } = PageFrame.Margin;

    public void SizeChanged() => UpdateMargins();

    protected override void EnableStep() => UpdateMargins();

    private void UpdateMargins()
    {
        var margin = Math.Max(Margin, (Rect.Width - MaxWidth) / 2);
        Object.Get<LayoutGroup>()?.Padding = new(margin, Top, margin, Bottom);
    }
}
