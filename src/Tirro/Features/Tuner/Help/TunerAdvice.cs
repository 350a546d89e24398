using Orvo.Music.Instrument;
using Tirro.Model;
using Tirro.Shell;
using Tirro.UI;

namespace Tirro.Tuner;

/// <summary>A line of text that tells the learner what to do next.</summary>
internal sealed class TunerAdvice
{
    /// <summary>The offset, in semitones, from which on the advice no longer says "a little".</summary>
    private const float MuchSemitones = 1;

    private (string String, int Turn, bool IsDone, bool IsFar, string? HeardString) _shown;

    public TextLabel Label { get; } =
        Parts.Label("", "Body 1", "text-primary", HorizontalAlignment.Center, VerticalAlignment.Middle);

    public bool IsShown
    {
        private get;
        set
        {
            field = value;
            UpdateVisibility();
        }
    } = true;

    /// <summary>Whether the microphone hears nothing. The advice is then hidden, since the page explains that
    /// instead.</summary>
    public bool CannotHear
    {
        private get;
        set
        {
            field = value;
            UpdateVisibility();
        }
    }

    /// <summary>Asks whether the G string is a high or a low one, in case the learner has chosen the wrong
    /// tuning.</summary>
    /// <param name="chosenNote">Its note in the tuning that was chosen.</param>
    public static string AskForG(int chosenNote) =>
        AskForTuning(chosenNote < 60 ? TuningType.Standard : TuningType.LowG);

    public void ShowInstruction(TunerMode mode, bool isUnheard = false) => SetText(mode switch
    {
        _ when isUnheard => "Not heard? Pluck nearer, or check your microphone",
        TunerMode.Chromatic => "Play any string: its note shows up here",
        TunerMode.Reference => SoundProblem.Message ?? "Turn the peg to match this sound, then tap the next",
        _ => "Pluck the yellow string and turn the blue peg",
    });

    /// <summary>Tells in which direction to turn the string's peg. If the pitch is far off or that of another string,
    /// it first asks which string was plucked: turning the wrong one might break it.</summary>
    /// <param name="stringName">The string to tune.</param>
    /// <param name="offset">In semitones; 0 if the string is in tune.</param>
    /// <param name="isDone">Whether the string has been in tune for long enough to be ticked.</param>
    /// <param name="isFar">Whether the offset is so large that it may be another string.</param>
    /// <param name="heardString">The string that has the pitch that was heard, if there is one.</param>
    public void ShowTurn(string stringName, float offset, bool isDone, bool isFar = false, string? heardString = null)
    {
        var direction = Math.Sign(offset) * (Math.Abs(offset) < MuchSemitones ? 1 : 2);
        if (_shown == (stringName, direction, isDone, isFar, heardString))
            return;
        var name = ChordNames.GetPrintedName(stringName);
        SetText(direction switch
        {
            _ when heardString is not null =>
                $"That's {ChordNames.GetPrintedName(heardString)}. "
                    + $"If it's the yellow string, {(direction < 0 ? "tighten" : "loosen")} it",
            _ when isFar => $"Is this the yellow string? Then {(direction < 0 ? "tighten" : "loosen")} it",
            0 when isDone => $"The {name} string is in tune",
            0 => "Good! Let it ring",
            -1 => $"Tighten the {name} string a little",
            1 => $"Loosen the {name} string a little",
            < 0 => $"Tighten the {name} string",
            _ => $"Loosen the {name} string",
        });
        _shown = (stringName, direction, isDone, isFar, heardString);
    }

    /// <summary>Suggests another tuning, to which the pitch that was heard belongs.</summary>
    public void SuggestTuning(TuningType chosen, TuningType heard) => SetText((chosen, heard) switch
    {
        (_, TuningType.Baritone) => "Is it a large ukulele? Choose Baritone above",
        (TuningType.Baritone, _) => "Is it a small ukulele? Choose Standard above",
        _ => AskForTuning(heard) + " above",
    });

    public void ShowAllInTune() => SetText("All strings are in tune. Enjoy playing!");

    private static string AskForTuning(TuningType tuning) =>
        $"Is the G string {(tuning == TuningType.LowG ? "your thickest" : "a thin one")}? "
        + $"Choose {TunePageCurrentTuning.NameOf(tuning)}";

    private void UpdateVisibility() => Label.Object.Active = IsShown && !CannotHear;

    private void SetText(string text)
    {
        Label.Text = text;
        _shown = default;
    }
}
