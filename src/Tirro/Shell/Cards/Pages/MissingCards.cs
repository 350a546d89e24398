/*
 * Holds the place of a page without cards and moves between two states, the strings and a text
 * with a button. Enabling it starts the strings and a timer; the timer or a failed fetch of the
 * ContentLoaderMixin above brings the text. The button requests the page again and starts the wait
 * anew. Success isn't observed here, so whatever shows the cards must also take this away.
 */
using Orvo.Core.Extensions.Promise;
using Tirro.UI;

namespace Tirro.Browser;

using Orvo.Core;

/// <summary>Stands in for a page whose cards have not come yet. It shows nothing at first, then that something is on
/// its way, and at last that it may not come.</summary>
public sealed class MissingCards : LifecycleBehaviour
{
    private const float Patience = 6;
    /// <summary>
    /// One text serves both a failed fetch and a long wait, since the cause isn't checked. Callers
    /// of Build can pass other words.
    /// </summary>
    private const string Words = "This page can't be loaded right now.\nTry again when you are online.";

    private readonly SwingingStrings _strings = new();
    private readonly SceneObject _explanation = new("Explanation", active: false);

    private MissingCards() { }

    public static SceneObject Build(string words = Words)
    {
        MissingCards missing = new();
        return new("Missing")
        {
            Place.Top(260), missing,
            new SceneObject("Strings", active: false) { Place.Middle(96, 96), missing._strings },
            missing._explanation.With(RectNode.Fill()).With(
                Parts.Text(
                    words, "Body 1", Place.Top(60, 70, PageFrame.Margin), align: HorizontalAlignment.Center),
                Buttons.Secondary("Try again", missing.TryAgain, Place.Middle(180, 48, 0, -46))),
        };
    }

    protected override void EnableStep()
    {
        base.EnableStep();
        if (Object.GetAbove<ContentLoaderMixin>() is { } loader)
            SubscribeUntilDisable(loader.OnFetchFailed, Explain);
        Await();
    }

    /// <summary>The next wait begins with nothing again.</summary>
    protected override void DisableStep()
    {
        _strings.Hide();
        base.DisableStep();
    }

    private void Await()
    {
        _explanation.Active = false;
        _strings.Show();
        StartRoutine(GiveUp());
    }

    /// <summary>
    /// If the fetch fails within the 6 seconds, the text is already there and this only sets the
    /// same state again.
    /// </summary>
    private IEnumerator<Wait> GiveUp()
    {
        yield return Wait.Seconds(Patience);
        Explain();
    }

    private void Explain()
    {
        _strings.Hide();
        _explanation.Active = true;
    }

    private void TryAgain()
    {
        Extensions.RetryNow();
        // With no loader above, nothing is reloaded here, but the wait still starts again.
        Object.GetAbove<ContentLoaderMixin>()?.Reload();
        Await();
    }
}
