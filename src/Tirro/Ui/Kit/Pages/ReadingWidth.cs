namespace Tirro.UI;

/// <summary>Gives the group on its object margins, so that lines stay short enough to read on a wide screen.</summary>
public sealed class ReadingWidth : Component, ISizeChanged
{
    public const float Form = 560;

    public float MaxWidth { get; init; } = Form;

    public float Top { get; init; } = 4;

    public float Bottom
    {
        get;
        set
        {
            field = value;
            if (ActiveAndEnabled)
                Fit();
        }
    }

    /// <summary>On a page that is no wider.</summary>
    public float Margin
    {
        get;
        set
        {
            field = value;
            if (ActiveAndEnabled)
                Fit();
        }
    } = PageFrame.Margin;

    public void SizeChanged() => Fit();

    protected override void EnableStep() => Fit();

    private void Fit()
    {
        var margin = Math.Max(Margin, (Rect.Width - MaxWidth) / 2);
        Object.Get<LayoutGroup>()?.Padding = new(margin, Top, margin, Bottom);
    }
}
