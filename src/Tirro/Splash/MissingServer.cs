using Tirro.UI;

namespace Tirro.Splash;

/// <summary>Tells whoever waits on the splash why the server doesn't answer, and lets them go on without it. When it
/// answers after all, the start goes on by itself.</summary>
internal sealed class MissingServer : Behaviour
{
    private SceneObject? _offer;

    /// <summary>What the words and the bar belong to that make room meanwhile.</summary>
    public required SplashVariantConfig Look { get; init; }

    /// <summary>None while there is nothing to complain about.</summary>
    public required Func<string?> Reason { get; init; }

    public required Action StartWithoutServer { get; init; }

    protected override void StartStep() => StartRoutine(Watch());

    private IEnumerator<Wait> Watch()
    {
        // Only where somebody has waited for a while, and sees the splash.
        yield return Wait.Seconds(Look.SpinnerDelay + Look.WaitFadeDuration);
        while (true)
        {
            var reason = Reason();
            if (_offer is null ? reason is not null && Look.Spinner.Object.Active : reason is null)
                ShowOrHide(reason);
            yield return Wait.Seconds(1);
        }
    }

    private void ShowOrHide(string? reason)
    {
        Look.Spinner.Object.Active = reason is null;
        Look.StatusText?.Object.Active = reason is null;
        _offer?.Destroy();
        _offer = reason is null ? null : Offer(reason);
        if (_offer is not null)
            Look.StatusText?.Object.Parent?.Add(_offer);
    }

    private SceneObject Offer(string reason) => SplashWords.Build(
        "Missing server",
        Parts.Text(
            reason, "Caption 1", SplashScene.At(206, 802, 372, 52), null, HorizontalAlignment.Center,
            VerticalAlignment.Top),
        Buttons.Secondary("Go on without it", StartWithoutServer, SplashScene.At(206, 856, 220, Buttons.CardHeight)));
}
