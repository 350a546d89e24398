using Tirro.Practice;
using Tirro.Shell;

namespace Tirro.EarTraining;

/// <summary>Shows the last note and the level from the microphone, or why nothing can be heard.</summary>
internal sealed class PitchStrip : Behaviour
{
    /// <summary>How long a tone must be too soft for a note before the learner is told, in readings of the
    /// pitch.</summary>
    private const int MinSoftReadings = 30;

    private readonly InputLevelBar _levelBar = new();
    private string _note = "";
    private int _softReadings;

    /// <summary>Whether the current sound was loud enough for a note. While it fades, it isn't called soft.</summary>
    private bool _wasLoud;

    public PitchStrip() => _levelBar.AddTo(new SceneObject("Hearing")
    {
        new LayoutElement { Preferred = new(-1, InputLevelBar.Height) }, this,
    });

    public void Reset()
    {
        _note = "";
        _softReadings = 0;
        _wasLoud = false;
        _levelBar.Bar.Progress = 0;
        UpdateText();
    }

    /// <summary>Shows a sound. In silence, the last note stays.</summary>
    /// <param name="pitch">The MIDI number with a fraction, or 0 if the sound is too soft for a note.</param>
    /// <param name="energy">The energy of the tone; 0 if there is none.</param>
    public void ShowPitch(float pitch, float energy)
    {
        _levelBar.Bar.Progress = MicLevelOf(energy);
        _wasLoud = energy > 0 && (_wasLoud || pitch > 0);
        _softReadings = energy > 0 && !_wasLoud ? _softReadings + 1 : 0;
        if (_softReadings == MinSoftReadings)
        {
            _note = "";
            _levelBar.Message.Text = "That's very soft. Come a little nearer.";
        }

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
