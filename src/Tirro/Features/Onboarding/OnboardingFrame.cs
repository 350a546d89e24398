using Tirro.UI;

namespace Tirro.Shell;

/// <summary>Keeps a question and the way on together: in a large window in its middle, and in a low one they scroll as
/// one.</summary>
internal sealed class OnboardingFrame(SceneObject column, SceneObject footer, SceneObject heading, SceneObject answers)
    : Component, ISizeChanged
{
    private const float Height = 720;

    /// <summary>With less room the way on would cover the answers.</summary>
    private const float LeastHeight = 560;

    /// <summary>In a low window answers move together, so that all of them are seen.</summary>
    private const float LowGap = 8;

    private (SceneObject Home, bool HasWays)? _placed;
    private float? _top;

    public void SizeChanged()
    {
        if (Object.Parent?.Get<RectNode>() is not { } page)
            return;
        var isLarge = page.Width > ReadingWidth.Form + 2 * PageFrame.Margin;
        Rect.SizeDelta = Rect.SizeDelta with { Y = isLarge ? Math.Min(0, Height - page.Height) : 0 };
        var home = page.Height < LeastHeight ? column : Object;
        var hasWays = footer.Children.Any(static way =>
            way.Active && way.Get<LayoutElement>() is not { Ignored: true });
        if (_placed == (home, hasWays))
            return;
        _placed = (home, hasWays);
        footer.Active = hasWays;
        MoveFooter(home, hasWays);
        // What one is asked to do is seen without a search for it.
        heading.Find("Picture")?.Active = home != column;
        var group = heading.Require<VerticalGroup>();
        _top ??= group.Padding.Top;
        group.Padding = group.Padding with { Top = home == column ? 0 : _top.Value };
        answers.Require<VerticalGroup>().Spacing = home == column ? LowGap : OnboardingPage.BetweenAnswers;
        foreach (var answer in answers.GetAllBelow<OnboardingAnswer>())
            answer.IsLow = home == column;
    }

    protected override void EnableStep() => SizeChanged();

    private void MoveFooter(SceneObject home, bool hasWays)
    {
        footer.SetParent(home);
        var isInColumn = home == column;
        column.Require<ReadingWidth>().Bottom =
            !hasWays ? PageFrame.Margin : isInColumn ? 0 : OnboardingPage.FooterHeight + 8;
        // The column has the margin already.
        footer.Require<ReadingWidth>().Margin = isInColumn ? 0 : PageFrame.Margin;
        if (isInColumn)
            return;
        (footer.Rect.AnchorMin, footer.Rect.AnchorMax) = (Vector2.Zero, new(1, 0));
        footer.Rect.SetOffsets(Vector2.Zero, new(0, OnboardingPage.FooterHeight));
    }
}
