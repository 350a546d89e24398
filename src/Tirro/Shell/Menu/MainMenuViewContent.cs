using Orvo.Remoting.Analytics;

namespace Tirro.Shell;

/// What the entries of the menu do.
public sealed class MainMenuViewContent : MainMenuViewViewLink.Content
{
    public SimpleAnimator? DimmerAnimator { get; init; }

    /// A finger holds the panel, and a tap means nothing.
    public bool IsDragged { get; set; }

    public void Dismiss()
    {
        if (IsDragged)
            return;
        SceneData.OnDismiss.Raise();
        DimmerAnimator?.Disappear();
    }

    /// Pages open here, other addresses in the program that they belong to.
    public void OpenUrl(string url)
    {
        if (url.Contains(':'))
            Stage.Running.Host.OpenAddress(url);
        else
            RouterSingleton.PushUrl(url);
    }

    public void OnRate()
    {
        Analytics.Track("menu_rate_us_click");
        RatingPopup.Show("menu");
    }

    public void OnAbout() => SceneData.OnAbout.Raise();

    protected override void EnableStep()
    {
        DimmerAnimator?.Appear();
        base.EnableStep();
    }
}
