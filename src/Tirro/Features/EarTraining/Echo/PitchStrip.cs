using Tirro.Practice;
using Tirro.Shell;

namespace Tirro.EarTraining;

/// <summary>Shows the last note and the level from the microphone, or why nothing can be heard.</summary>
internal sealed class PitchStrip : Behaviour
{
    private readonly InputLevelBar _levelBar = new();
    private string _note = "";

    public PitchStrip() => _levelBar.AddTo(new SceneObject("Hearing")
    {
        new LayoutElement { Preferred = new(-1, InputLevelBar.Height) }, this,
    });

    public void Reset()
    {
        _note = "";
        _levelBar.Bar.Progress = 0;
        UpdateText();
    }

    /// <summary>Shows a sound. In silence, which has the pitch 0, the last note stays.</summary>
    public void ShowPitch(float pitch, float energy)
    {
        _levelBar.Bar.Progress = MicLevelOf(energy);
        if (pitch <= 0 || NameOf(pitch) is var note && note == _note)
            return;
        _note = note;
        UpdateText();
    }

    protected override void EnableStep()
    {
        Stage.Running.Microphone.Changed += UpdateText;
        UpdateText();
    }

    protected override void DisableStep() => Stage.Running.Microphone.Changed -= UpdateText;

    /// <summary>Returns the name of the nearest note, and whether the pitch is a little low or high.</summary>
    private static string NameOf(float pitch) => MelodySheetDisplay.LetterOf(pitch)
        + (pitch - MathF.Round(pitch)) switch
        {
            < -MelodyListener.ToleranceSemitones => ", a little low",
            > MelodyListener.ToleranceSemitones => ", a little high",
            _ => "",
        };

    /// <summary>Returns the level in percent. 100 is an energy of 10,000.</summary>
    private static float MicLevelOf(float energy) => Math.Clamp(25 * MathF.Log10(energy + 1), 0, 100);

    private void UpdateText()
    {
        var state = Stage.Running.Microphone.State;
        var problem = MicrophoneProblem.MessageFor(state, "go on when you have played it")
            ?? (state == MicrophoneState.Refused ? "The microphone is off. Go on when you have played it." : null);
        _levelBar.Show(problem is null, problem is null);
        _levelBar.Message.Text = problem ?? (_note.Length > 0 ? $"Heard: {_note}" : "Listening. Take your time.");
    }
}
