using Modules.Audio.Tuner;
using Tirro.Shell;
using Tirro.UI;

namespace Tirro.Tune;

/// <summary>One sentence that tells what to do next.</summary>
internal sealed class TunerAdvice
{
    /// <summary>In semitones; so much is more than a little.</summary>
    private const float MuchSemitones = 1;

    private (string String, int Way, bool IsDone, bool IsFar, string? Other) _shown;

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

    /// <summary>While the page can't hear, it only says what helps against that.</summary>
    public bool IsDeaf
    {
        private get;
        set
        {
            field = value;
            UpdateVisibility();
        }
    }

    /// <summary>The G string may be right as it is, and only the choice wrong.</summary>
    /// <param name="chosen">Its note in the tuning that was chosen.</param>
    public static string AskForG(int chosen) => AskForTuning(chosen < 60 ? TuningType.Standard : TuningType.LowG);

    public void Begin(TunerMode mode) => SetText(mode switch
    {
        TunerMode.Chromatic => "Play any string: its note shows up here",
        TunerMode.Reference => SoundTrouble.Message ?? "Turn the peg until your string sounds like this",
        _ => "Pluck the yellow string and turn the blue peg",
    });

    /// <summary>With 0 for an offset that nobody hears. A string is done once it has been in tune. Whoever plucks
    /// another one by mistake must not turn this one until it breaks, but on a new instrument it may be this one that
    /// is so far off.</summary>
    public void ShowTurn(string stringName, float offset, bool isDone, bool isFar = false, string? other = null)
    {
        var way = Math.Sign(offset) * (Math.Abs(offset) < MuchSemitones ? 1 : 2);
        if (_shown == (stringName, way, isDone, isFar, other))
            return;
        var name = ChordNames.Printed(stringName);
        SetText(way switch
        {
            _ when other is not null =>
                $"That's {ChordNames.Printed(other)}. If it's the yellow string, {(way < 0 ? "tighten" : "loosen")} it",
            _ when isFar => $"Is this the yellow string? Then {(way < 0 ? "tighten" : "loosen")} it",
            0 when isDone => $"The {name} string is in tune",
            0 => "Good! Let it ring",
            -1 => $"Tighten the {name} string a little",
            1 => $"Loosen the {name} string a little",
            < 0 => $"Tighten the {name} string",
            _ => $"Loosen the {name} string",
        });
        _shown = (stringName, way, isDone, isFar, other);
    }

    /// <summary>The strings may be right as they are, and only the choice wrong.</summary>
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

    private void UpdateVisibility() => Label.Object.Active = IsShown && !IsDeaf;

    private void SetText(string text)
    {
        Label.Text = text;
        _shown = default;
    }
}
