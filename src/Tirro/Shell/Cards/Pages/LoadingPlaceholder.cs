/*
 * Fills the space of a page's cards while there are none, by switching between a busy state and an
 * explanation. Enabling the object starts the busy state, which ends after a delay, or at once if
 * the ContentLoaderMixin above reports a failed fetch. The button asks that loader to load again
 * and returns to the busy state. Nothing here listens for a successful load, so the object has to
 * be disabled or removed from outside when cards arrive.
 */
using Backend;
using Modules.Init;
using Orvo.Core.Extensions.Promise;
using Tirro.UI;

namespace Tirro.Shell;

/// <summary>Shown until a page has cards: first nothing, then a busy indicator, and at last an explanation with a
/// button to try again.</summary>
public sealed class LoadingPlaceholder : LifecycleBehaviour
{
    private const float ExplanationDelaySeconds = 6;
    private const float Height = 300;

    private readonly BusyIndicator _busyIndicator = new();
    private readonly SceneObject _explanation = new("Explanation", active: false);
    private readonly TextLabel _adviceLabel = Parts.Label("", "Body 1", align: HorizontalAlignment.Center);

    private LoadingPlaceholder() { }

    public static SceneObject Build(string icon = "loop", string title = "This page can't be loaded right now")
    {
        LoadingPlaceholder placeholder = new();
        return new("Missing")
        {
            Anchored.Top(Height), placeholder,
            new SceneObject("Strings", active: false) { Anchored.Middle(96, 96), placeholder._busyIndicator },
            placeholder._explanation.With(RectNode.Fill()).With(
                Pictures.Empty(icon),
                Parts.Text(
                    title, "Heading 3", Anchored.Top(52, 120, PageFrame.Margin), null, HorizontalAlignment.Center,
                    VerticalAlignment.Middle),
                new SceneObject("Advice") { Anchored.Top(48, 178, PageFrame.Margin), placeholder._adviceLabel },
                Buttons.Secondary("Try again", placeholder.TryAgain, Anchored.Middle(180, 48, 0, -104))),
        };
    }

    protected override void EnableStep()
    {
        base.EnableStep();
        // Without a loader above, only the delay leads to the explanation. The subscription ends
        // on disabling, so each enabling makes a new one.
        if (Object.GetAbove<ContentLoaderMixin>() is { } loader)
            SubscribeUntilDisable(loader.OnFetchFailed, Explain);
        ShowBusy();
    }

    protected override void DisableStep()
    {
        _busyIndicator.Hide();
        base.DisableStep();
    }

    private void ShowBusy()
    {
        _explanation.Active = false;
        _busyIndicator.Show();
        StartRoutine(ExplainAfterDelay());
    }

    private IEnumerator<Wait> ExplainAfterDelay()
    {
        yield return Wait.Seconds(ExplanationDelaySeconds);
        Explain();
    }

    /// <summary>
    /// Reached by a failed fetch and by the end of the delay. A second call while the explanation
    /// is shown just refreshes the advice.
    /// </summary>
    private void Explain()
    {
        _busyIndicator.Hide();
        // Without a Cloud instance the pattern doesn't match, so the advice is to try again in a
        // moment.
        _adviceLabel.Text = ServiceManager.GetInstance<Cloud>() is { IsConnected: false }
            ? "Try again when you are online." : "Try again in a moment.";
        _explanation.Active = true;
    }

    private void TryAgain()
    {
        Extensions.RetryNow();
        // Reload forces the fetch, as the loader otherwise skips a path equal to its last request.
        Object.GetAbove<ContentLoaderMixin>()?.Reload();
        ShowBusy();
    }
}
