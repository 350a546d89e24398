using Tirro.UI;

namespace Tirro.Splash;

/// <summary>Explains on the splash screen why the server doesn't answer, and lets the learner continue without it. If
/// it answers later, the start continues by itself.</summary>
internal sealed class MissingServerNotice : Behaviour
{
    private SceneObject? _panel;

    /// <summary>The splash screen, whose texts and progress bar are hidden meanwhile.</summary>
    public required SplashVariantConfig Splash { get; init; }

    /// <summary>Returns the reason, or null while there is no problem.</summary>
    public required Func<string?> Reason { get; init; }

    public required Action StartWithoutServer { get; init; }

    protected override void StartStep() => StartRoutine(Watch());

    private IEnumerator<Wait> Watch()
    {
        // Shown only after some time on the splash screen.
        yield return Wait.Seconds(Splash.SpinnerDelay + Splash.WaitFadeDuration);
        while (true)
        {
            var reason = Reason();
            if (_panel is null ? reason is not null && Splash.Spinner.Object.Active : reason is null)
                ShowOrHide(reason);
            yield return Wait.Seconds(1);
        }
    }

    private void ShowOrHide(string? reason)
    {
        Splash.Spinner.Object.Active = reason is null;
        Splash.StatusText?.Object.Active = reason is null;
        _panel?.Destroy();
        _panel = reason is null ? null : BuildPanel(reason);
        if (_panel is not null)
            Splash.StatusText?.Object.Parent?.Add(_panel);
    }

    private SceneObject BuildPanel(string reason) => SplashPanel.Build(
        "Missing server",
        Parts.Text(
            reason, "Caption 1", SplashScene.At(206, 802, 372, 52), null, HorizontalAlignment.Center,
            VerticalAlignment.Top),
        Buttons.Secondary("Go on without it", StartWithoutServer, SplashScene.At(206, 856, 220, Buttons.CardHeight)));
}
