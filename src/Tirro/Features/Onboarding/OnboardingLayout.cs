using Tirro.UI;

namespace Tirro.Shell;

/// <summary>Keeps a question and the way on together: in a large window in its middle. In a low one the way on stays in
/// sight, and all other ways scroll with the answers.</summary>
internal sealed class OnboardingLayout(
    SceneObject column, SceneObject footer, SceneObject others, SceneObject heading, SceneObject answers)
    : Component, ISizeChanged
{
    private const float Height = 720;

    /// <summary>With less room all the ways would cover the answers.</summary>
    private const float MinHeight = 560;

    /// <summary>In a low window answers move together, so that all of them are seen.</summary>
    private const float CompactGap = 8;

    private (bool IsLow, bool HasWays)? _current;
    private float? _top;

    public void SizeChanged()
    {
        if (Object.Parent?.Get<RectNode>() is not { } page)
            return;
        var isLarge = page.Width > ReadingWidth.Form + 2 * PageFrame.Margin;
        Rect.SizeDelta = Rect.SizeDelta with { Y = isLarge ? Math.Min(0, Height - page.Height) : 0 };
        var isLow = page.Height < MinHeight;
        var home = isLow ? column : footer;
        if (others.Parent != home)
            others.SetParent(home);
        var hasWays = footer.Children.Any(static way =>
            way.Active && way.Get<LayoutElement>() is not { Ignored: true });
        if (_current == (isLow, hasWays))
            return;
        _current = (isLow, hasWays);
        footer.Active = hasWays;
        var footerHeight = isLow ? OnboardingPage.CompactFooterHeight : OnboardingPage.FooterHeight;
        footer.Rect.SetOffsets(Vector2.Zero, new(0, footerHeight));
        column.Require<ReadingWidth>().Bottom = hasWays ? footerHeight + 8 : PageFrame.Margin;
        // What one is asked to do is seen without a search for it.
        heading.Find("Picture")?.Active = !isLow;
        var group = heading.Require<VerticalGroup>();
        _top ??= group.Padding.Top;
        group.Padding = group.Padding with { Top = isLow ? 0 : _top.Value };
        answers.Require<VerticalGroup>().Spacing = isLow ? CompactGap : OnboardingPage.AnswerGap;
        foreach (var answer in answers.GetAllBelow<OnboardingAnswer>())
            answer.IsCompact = isLow;
    }

    protected override void EnableStep() => SizeChanged();
}
