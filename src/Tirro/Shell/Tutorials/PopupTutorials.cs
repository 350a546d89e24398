using Modules.Init;

namespace Tirro.Shell;

using Promise = Orvo.Core.Promise;

/// <summary>Explains a screen in a few steps. It takes its turn among the popups, so that nothing opens over
/// it.</summary>
public sealed class PopupTutorials : LifecycleBehaviour
{
    private const float VeilFade = 0.25f;

    private int _step;
    private Promise _dismissPromise = Promise.Resolved();
    private bool _tutorialRunning;
    private bool _stepActive;
    private int _activations;

    /// <summary>The screen is still seen for a moment, on its way out.</summary>
    private bool _isLeft;

    /// <summary>The learner wants no further step.</summary>
    private bool _isEnough;

    /// <summary>Holds the steps and their backgrounds; stands among the popups while the tutorial runs.</summary>
    public required SceneObject Body { get; init; }

    public required IReadOnlyList<PopupTutorialStep> Steps { get; init; }

    /// <summary>One for each step, or none.</summary>
    public IReadOnlyList<SimpleAnimator> Backgrounds { get; init; } = [];

    public SceneEvent OnTutorialStarted { get; init; } = new();

    public SceneEvent TutorialDone { get; init; } = new();

    /// <summary>Raised after the last step, and also when the learner has left before it.</summary>
    public SceneEvent Ended { get; } = new();

    /// <summary>In seconds.</summary>
    public float WaitBetweenSteps { get; init; } = 0.25f;

    public bool IsRunning => _tutorialRunning;

    /// <summary>Begins as soon as no popup is shown or waits, if the learner is still on the screen then.</summary>
    public async Task Activate()
    {
        _isLeft = false;
        // Who asks again while this one waits doesn't want to read it twice.
        var activation = ++_activations;
        var popups = await ServiceManager.DependOn<PopupManager>(typeof(PopupTutorials));
        do
            await PopupManager.WaitForPendingPopups;
        while (popups.IsPopupOpen);
        if (activation == _activations && !_isLeft && Exists && ActiveAndEnabled && !_tutorialRunning)
            ShowPopup(popups);
    }

    /// <summary>For a screen whose learner has done what the step asks.</summary>
    public void NextStep()
    {
        if (ActiveAndEnabled)
            StartRoutine(LeaveStep());
    }

    /// <summary>Whoever has read enough has seen all of it.</summary>
    public void Skip()
    {
        _isEnough = true;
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
        // Before the questions of the screen hear it: with them the way is free.
        if (PopupManager.Instance is { } popups)
        {
            SubscribeUntilDestroy(popups.OnPageLeft, () =>
            {
                _isLeft = true;
                Leave();
            });
        }
    }

    protected override void StartStep()
    {
        // Nothing that they do counts here any more, and that has to be told.
        if (TirroLogic.Instance is { } logic)
            SubscribeUntilDestroy(logic.LoginOnAnotherDevice, Leave);
        if (LayoutManager.Instance is { } layout)
        {
            SubscribeUntilDestroy(layout.Orientation, orientation =>
            {
                foreach (var step in Steps)
                    step.SwitchToOrientation(orientation == Orientations.Portrait);
            });
        }
    }

    /// <summary>Whoever leaves the screen leaves the tutorial, and popups have their turn again.</summary>
    protected override void DisableStep()
    {
        Leave();
        base.DisableStep();
    }

    protected override void DestroyStep()
    {
        Body.Destroy();
        base.DestroyStep();
    }

    private void Leave()
    {
        if (_tutorialRunning)
            End();
    }

    private void ShowPopup(PopupManager manager)
    {
        Body.SetParent(manager.Container.Object);
        Body.Active = true;
        _step = 0;
        _isEnough = false;
        BeginStep();
        _tutorialRunning = true;
        OnTutorialStarted.Raise();
        _dismissPromise = new();
        manager.Enqueue(new SceneObject("Tutorial's turn") { RectNode.Fill(), new Dismissible() }, _dismissPromise);
        TirroPopupVeilHelper.Instance?.SetVeilAlpha(0, 0);
    }

    private void BeginStep()
    {
        _stepActive = true;
        if (Backgrounds.Count > 0)
        {
            Backgrounds[_step].Object.Active = true;
            Backgrounds[_step].Appear();
        }

        Steps[_step].Begin();
    }

    private IEnumerator<Wait> LeaveStep()
    {
        if (!_stepActive || !_tutorialRunning)
            yield break;
        foreach (var background in Backgrounds.Where(static b => b.Object.ActiveInTree))
            background.Disappear(() => background.Object.Active = false);
        _stepActive = false;
        Steps[_step].Complete();
        yield return Wait.Seconds(WaitBetweenSteps);
        if (!_tutorialRunning)
            yield break;
        if (!_isEnough && ++_step < Steps.Count)
        {
            BeginStep();
            yield break;
        }

        End();
        TutorialDone.Raise();
    }

    private void End()
    {
        _tutorialRunning = false;
        _stepActive = false;
        _step = -1;
        foreach (var part in Body.Children)
            part.Active = false;
        Body.Active = false;
        TirroPopupVeilHelper.Instance?.SetVeilAlpha(1, VeilFade);
        _dismissPromise.TryResolve();
        Ended.Raise();
    }
}
