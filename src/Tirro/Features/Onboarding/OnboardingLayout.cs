using Tirro.UI;

namespace Tirro.Onboarding;

/// <summary>Arranges a page of the onboarding. In a large window, the question and the main button are together in the
/// middle. In a low one the main button stays visible, and other buttons scroll with the answers.</summary>
internal sealed class OnboardingLayout(
    SceneObject column, SceneObject footer, SceneObject otherButtons, SceneObject heading, SceneObject answers)
    : Component, ISizeListener
{
    /// <summary>The height of the question with its buttons in a large window.</summary>
    private const float LargeHeight = 720;

    /// <summary>Below this height, all buttons together would cover the answers.</summary>
    private const float MinHeight = 560;

    /// <summary>The gap between answers in a low window, so that all are visible.</summary>
    private const float CompactGap = 8;

    private (bool IsLow, bool HasButtons)? _appliedLayout;

    /// <summary>The original padding above the heading, which is restored after the window was low. Null until it is
    /// first read.</summary>
    private float? _headingTop;

    public void SizeChanged()
    {
        if (Object.Parent?.Get<RectNode>() is not { } page)
            return;
        var isLarge = page.Width > ReadingWidth.FormWidth + 2 * PageFrame.Margin;
        Rect.SizeDelta = Rect.SizeDelta with { Y = isLarge ? Math.Min(0, LargeHeight - page.Height) : 0 };
        var isLow = page.Height < MinHeight;
        var parent = isLow ? column : footer;
        if (otherButtons.Parent != parent)
            otherButtons.SetParent(parent);
        var hasButtons = footer.Children.Any(static button =>
            button.Active && button.Get<LayoutElement>() is not { Ignored: true });
        if (_appliedLayout == (isLow, hasButtons))
            return;
        _appliedLayout = (isLow, hasButtons);
        footer.Active = hasButtons;
        var footerHeight = isLow ? OnboardingPage.CompactFooterHeight : OnboardingPage.FooterHeight;
        footer.Rect.SetOffsets(Vector2.Zero, new(0, footerHeight));
        column.GetOrAdd<ReadingWidth>().Bottom = hasButtons ? footerHeight + 8 : PageFrame.Margin;
        // The question has to be visible without scrolling.
        heading.Find("Picture")?.Active = !isLow;
        var group = heading.GetOrAdd<VerticalGroup>();
        _headingTop ??= group.Padding.Top;
        group.Padding = group.Padding with { Top = isLow ? 0 : _headingTop.Value };
        answers.GetOrAdd<VerticalGroup>().Spacing = isLow ? CompactGap : OnboardingPage.AnswerGap;
        foreach (var answer in answers.GetAllBelow<OnboardingAnswer>())
            answer.IsCompact = isLow;
    }

    protected override void EnableStep() => SizeChanged();
}
