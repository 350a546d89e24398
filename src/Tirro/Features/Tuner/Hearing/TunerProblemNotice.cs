/*
 * Follows the state of the microphone while the notice is enabled, and chooses the text and the
 * button by it. Build makes the button first and hands it to the behaviour, so that Show can turn
 * it on and off.
 */
using Tirro.Shell;
using Tirro.UI;

namespace Tirro.Tuner;

/// <summary>Explains why the microphone hears nothing, and what helps. Shown in place of the meter.</summary>
internal sealed class TunerProblemNotice : Behaviour
{
    private readonly TextLabel _message = Parts.Label("", "Body 2", align: HorizontalAlignment.Center);
    private readonly SceneObject _button;

    private TunerProblemNotice(SceneObject button) => _button = button;

    public static SceneObject Build(Action allowMicrophone)
    {
        var button = Buttons.Secondary(
            "Allow the microphone", allowMicrophone, Anchored.TopLeft(76, 192, 260, Buttons.CardHeight), "microphone");
        TunerProblemNotice notice = new(button);
        return new("No microphone")
        {
            RectNode.Fill(), notice, Parts.Icon("microphone-off", Anchored.TopLeft(186, 88, 40, 40), "mic-off"),
            new SceneObject("Words") { Anchored.TopLeft(66, 138, 280, 48), notice._message }, button,
        };
    }

    protected override void EnableStep()
    {
        Stage.Running.Microphone.Changed += Show;
        // The event only tells of later changes, so the current state has to be shown once at the
        // start.
        Show();
    }

    protected override void DisableStep() => Stage.Running.Microphone.Changed -= Show;

    private void Show()
    {
        // Null means that there is no message for this state. Then the general text appears,
        // together with the button that allows the microphone.
        var problem = MicrophoneProblem.MessageFor(Stage.Running.Microphone.State, "tune by ear");
        _message.Text = problem ?? "The tuner needs to hear your strings. You can also tune by ear.";
        _button.Active = problem is null;
    }
}
