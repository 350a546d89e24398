using Orvo.Remoting.Analytics;

namespace Tirro.Shell;

/// <summary>The actions of the menu's entries.</summary>
public sealed class MainMenuViewContent : MainMenuViewViewLink.Content
{
    public SimpleAnimator? DimmerAnimator { get; init; }

    /// <summary>Whether the panel is being dragged. Taps are ignored then.</summary>
    public bool IsDragged { get; set; }

    public void Dismiss()
    {
        if (IsDragged)
            return;
        SceneData.OnDismiss.Raise();
        DimmerAnimator?.Disappear();
    }

    /// <summary>Opens a page of the application, or a URL with a scheme, such as "mailto:", in the program that handles
    /// it.</summary>
    public void OpenUrl(string url)
    {
        if (url.Contains(':'))
            Stage.Running.Host.OpenUrl(url);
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
