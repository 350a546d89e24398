using Modules.Init;
using Tirro.UI;

namespace Tirro.Shell;

/// <summary>A tutorial of a few steps for a page. It waits in the queue of popups, so that none opens above
/// it.</summary>
public sealed class PopupTutorials : LifecycleBehaviour
{
    private const float VeilFadeSeconds = 0.25f;

    private int _stepIndex;
    private Promise _dismissPromise = Promise.Resolved();
    private bool _isRunning;
    private bool _isStepActive;

    /// <summary>Counts the calls of <see cref="Activate"/>.</summary>
    private int _activationCount;

    /// <summary>True once the page is being left, though it is still visible for a moment.</summary>
    private bool _isPageLeft;

    /// <summary>True once the learner has skipped the rest.</summary>
    private bool _isSkipped;

    /// <summary>The parent of the steps and their backgrounds. It is placed among the popups while the tutorial
    /// runs.</summary>
    public required SceneObject Body { get; init; }

    public required IReadOnlyList<PopupTutorialStep> Steps { get; init; }

    /// <summary>A background for each step, or none at all.</summary>
    public IReadOnlyList<SimpleAnimator> Backgrounds { get; init; } = [];

    public SceneEvent OnTutorialStarted { get; init; } = new();

    /// <summary>Raised when the learner has finished or skipped the tutorial, so that it counts as seen.</summary>
    public SceneEvent TutorialDone { get; init; } = new();

    /// <summary>Raised after the last step, or when the learner leaves earlier.</summary>
    public SceneEvent Ended { get; } = new();

    /// <summary>The seconds between two steps.</summary>
    public float WaitBetweenSteps { get; init; } = 0.25f;

    public bool IsRunning => _isRunning;

    /// <summary>Starts the tutorial as soon as no popup is open, if the page is still open then.</summary>
    public async Task Activate()
    {
        _isPageLeft = false;
        // Only the latest call starts it.
        var activation = ++_activationCount;
        var popups = await ServiceManager.DependOn<PopupManager>(typeof(PopupTutorials));
        do
            await PopupManager.WaitForPendingPopups;
        while (popups.IsPopupOpen);
        if (activation == _activationCount && !_isPageLeft && Exists && ActiveAndEnabled && !_isRunning)
            ShowPopup(popups);
    }

    /// <summary>Goes on to the next step. Also called by pages when the learner has done what the step asks.</summary>
    public void NextStep()
    {
        if (ActiveAndEnabled)
            StartRoutine(LeaveStep());
    }

    /// <summary>Ends the tutorial, and counts it as seen.</summary>
    public void Skip()
    {
        _isSkipped = true;
        NextStep();
    }

    protected override void WakeStep()
    {
        base.WakeStep();
        foreach (var step in Steps)
            step.Object.Active = false;
        foreach (var background in Backgrounds)
            background.Object.Active = false;
        Body.Active = false;
        // Subscribed before the popups of the page, which may open once this has ended.
        if (PopupManager.Instance is { } popups)
        {
            SubscribeUntilDestroy(popups.OnPageLeft, () =>
            {
                _isPageLeft = true;
                EndIfRunning();
            });
        }
    }

    protected override void StartStep()
    {
        // A notice says that the learner now plays on another device, and has to be visible.
        if (TirroLogic.Instance is { } logic)
            SubscribeUntilDestroy(logic.LoginOnAnotherDevice, EndIfRunning);
        if (LayoutManager.Instance is { } layout)
        {
            SubscribeUntilDestroy(layout.Orientation, orientation =>
            {
                foreach (var step in Steps)
                    step.SwitchToOrientation(orientation == Orientations.Portrait);
            });
        }
    }

    /// <summary>Ends the tutorial, so that popups can open again.</summary>
    protected override void DisableStep()
    {
        EndIfRunning();
        base.DisableStep();
    }

    protected override void DestroyStep()
    {
        Body.Destroy();
        base.DestroyStep();
    }

    private void EndIfRunning()
    {
        if (_isRunning)
            End();
    }

    private void ShowPopup(PopupManager manager)
    {
        Body.SetParent(manager.Container.Object);
        Body.Active = true;
        _stepIndex = 0;
        _isSkipped = false;
        BeginStep();
        _isRunning = true;
        OnTutorialStarted.Raise();
        _dismissPromise = new();
        // An empty popup, which keeps others waiting until the tutorial has ended.
        manager.Enqueue(new SceneObject("Tutorial's turn") { RectNode.Fill(), new Dismissible() }, _dismissPromise);
        TirroPopupVeilHelper.Instance?.SetVeilAlpha(0, 0);
    }

    private void BeginStep()
    {
        _isStepActive = true;
        if (Backgrounds.Count > 0)
        {
            Backgrounds[_stepIndex].Object.Active = true;
            Backgrounds[_stepIndex].Appear();
        }

        Steps[_stepIndex].Begin();
    }

    private IEnumerator<Wait> LeaveStep()
    {
        if (!_isStepActive || !_isRunning)
            yield break;
        foreach (var background in Backgrounds.Where(static b => b.Object.ActiveInTree))
            background.Disappear(() => background.Object.Active = false);
        _isStepActive = false;
        Steps[_stepIndex].Complete();
        yield return Wait.Seconds(WaitBetweenSteps);
        if (!_isRunning)
            yield break;
        if (!_isSkipped && ++_stepIndex < Steps.Count)
        {
            BeginStep();
            yield break;
        }

        End();
        TutorialDone.Raise();
    }

    private void End()
    {
        _isRunning = false;
        _isStepActive = false;
        _stepIndex = -1;
        foreach (var part in Body.Children)
            part.Active = false;
        Body.Active = false;
        TirroPopupVeilHelper.Instance?.SetVeilAlpha(1, VeilFadeSeconds);
        _dismissPromise.TryResolve();
        Ended.Raise();
    }
}
