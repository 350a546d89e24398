using Orvo.UI.Visual;
using Tirro.UI;

namespace Tirro.EarTraining;

/// <summary>A microphone button that is disabled for a moment, in which the learner imagines the tune.</summary>
internal sealed class EchoButton : Behaviour
{
    private const float Size = 120;

    /// <summary>The seconds until the button is enabled.</summary>
    private const float CooldownDuration = 3;

    private readonly Ring _cooldownProgress = new() { Thickness = 6, Colour = Theme.Colour("violet/400"), Amount = 0 };
    private readonly SceneObject _button;
    private double _startTime;
    private bool _isCooling;

    public EchoButton(Action pressed)
    {
        _button = Buttons.Round(
            "microphone", pressed, Anchored.Middle(96, 96), "white/default", "action-primary", 42).With(new Shortcut());
        // The new object becomes this component's Object.
        _ = new SceneObject("Echo")
        {
            Anchored.Middle(Size, Size), new LayoutElement { Preferred = new(Size) }, this,
            new SceneObject("Waiting") { RectNode.Fill(), _cooldownProgress }, _button,
        };
    }

    public SceneEvent OnCooldownFinished { get; init; } = [];

    /// <summary>Disables the button for <see cref="CooldownDuration"/>, while a ring fills.</summary>
    public void StartCooldown()
    {
        _isCooling = true;
        _startTime = Stage.Running.Clock.Time;
        _button.GetOrAdd<SimpleButton>().Disabled = true;
    }

    /// <summary>Enables the button at once.</summary>
    public void StopCooldown()
    {
        _isCooling = false;
        _cooldownProgress.Amount = 0;
        _button.GetOrAdd<SimpleButton>().Disabled = false;
    }

    protected override void UpdateStep()
    {
        if (!_isCooling)
            return;
        _cooldownProgress.Amount = (float)(Stage.Running.Clock.Time - _startTime) / CooldownDuration;
        if (_cooldownProgress.Amount < 1)
            return;
        StopCooldown();
        OnCooldownFinished.Raise();
    }
}
