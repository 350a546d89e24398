using Orvo.UI.Visual;
using Tirro.Model;
using Tirro.Shell;

namespace Spare;

/// <summary>A button in front of all pages that is only shown at some URLs, with a bubble for learners who haven't
/// opened its page yet.</summary>
public sealed class HoverButton : SimpleButton
{
    private string _openUrl = "";
    private bool _buttonActive = true;

    /// <summary>The URL that the button opens.</summary>
    public string Url { get; init; } = "";

    /// <summary>The URLs at which the bubble stays open.</summary>
    public IReadOnlyList<string> ShowToolTipOn { get; init; } = [];

    /// <summary>The URLs at which the button is shown.</summary>
    public IReadOnlyList<string> ShowButtonOn { get; init; } = [];

    /// <summary>Texts that a URL has to contain to show the button, for example on all pages below one.</summary>
    public IReadOnlyList<string> ShowButtonOnSubpages { get; init; } = [];

    public HoverTooltipBubble? Bubble { get; init; }

    /// <summary>Whether the button can be shown at all.</summary>
    public bool ButtonActive { get => _buttonActive; init => _buttonActive = value; }

    public void OnRoute(string url) => ShowButton(url).LogErrors();

    public void SetHoverButtonState(bool isEnabled)
    {
        _buttonActive = isEnabled;
        if (!isEnabled)
            Hide();
    }

    /// <summary>Shows or hides the button for this URL, unless the learner has left it meanwhile.</summary>
    public async Task ShowButton(string url)
    {
        _openUrl = url;
        if (!_buttonActive)
        {
            Hide();
            return;
        }

        await CoreModelLocator.CoreModel.WaitFor(static model => model.ProfileLoaded);
        if (TirroLogic.Instance is { } logic)
            await logic.AppReadyPromise;
        if (!Exists || !_buttonActive || _openUrl != url)
            return;
        if (!ShowToolTipOn.Contains(url))
            Bubble?.CloseBubble();
        Object.Active = ShowButtonOn.Contains(url) || ShowButtonOnSubpages.Any(url.Contains);
    }

    protected override void EnableStep()
    {
        base.EnableStep();
        if (!_buttonActive || Bubble is not { } bubble)
            return;
        var visits = CoreModelLocator.CoreModel.Value.ContentVisits.ContentVisitState;
        var isKnown = visits.TryGetValue(Url, out var state) && state is ContentState.Visited or ContentState.Completed;
        bubble.SetupAnimationValues();
        if (isKnown)
            bubble.TooltipBubble.Active = false;
        else
            bubble.AnimateBubble();
    }

    private void Hide()
    {
        Object.Active = false;
        Bubble?.CloseBubble();
    }
}
