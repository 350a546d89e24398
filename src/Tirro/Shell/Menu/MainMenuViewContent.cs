using Orvo.Remoting.Analytics;

namespace Tirro.Shell;

/// <summary>What the entries of the menu do.</summary>
public sealed class MainMenuViewContent : MainMenuViewViewLink.Content
{
    public SimpleAnimator? DimmerAnimator { get; init; }

    /// <summary>A finger holds the panel, and a tap means nothing.</summary>
    public bool IsDragged { get; set; }

    public void Dismiss()
    {
        if (IsDragged)
            return;
        SceneData.OnDismiss.Raise();
        DimmerAnimator?.Disappear();
    }

    /// <summary>Pages open here, other addresses in the program that they belong to.</summary>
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
