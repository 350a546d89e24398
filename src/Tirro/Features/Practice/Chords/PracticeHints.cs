using Modules.Audio.Chords;
using Tirro.Tuner;
using Tirro.UI;

namespace Tirro.Practice;

/// <summary>Chooses the hint for a learner whose chord isn't accepted, and offers to continue after some
/// attempts.</summary>
internal sealed class PracticeHints
{
    /// <summary>How many strums must fail before there is a hint.</summary>
    private const int FailedStrumsForHint = 2;

    /// <summary>How many strums must fail before the learner can skip the chord.</summary>
    private const int FailedStrumsForNext = 3;

    /// <summary>After this time without a strum there is a hint. It is long, since beginners need time to place their
    /// fingers.</summary>
    private const float SilenceTimeoutSeconds = 20;

    private int _failedStrums;
    private float _silentSeconds;

    /// <summary>The hint; null if there is none.</summary>
    public string? Text { get; private set; }

    /// <summary>Whether the learner can skip the chord.</summary>
    public bool OffersNext { get; private set; }

    public bool OffersTuner { get; private set; }

    public void Reset()
    {
        _failedStrums = 0;
        _silentSeconds = 0;
        Text = null;
        OffersNext = false;
        OffersTuner = false;
    }

    /// <summary>Asks whether the ukulele is in tune, since strings go flat overnight.</summary>
    public void AskForTuning()
    {
        Text = "Is your ukulele in tune today?";
        OffersTuner = true;
    }

    /// <summary>Suggests tuning, although the chords were accepted.</summary>
    public void SuggestTuning()
    {
        Text = "Right, but your ukulele has moved. Tune it?";
        OffersTuner = true;
    }

    /// <summary>Counts a strum that wasn't accepted, and updates the hint.</summary>
    public void Add(StrumResult strum)
    {
        _silentSeconds = 0;
        if (++_failedStrums < FailedStrumsForHint)
            return;
        OffersTuner = strum.Traits.OffersTuner;
        // A learner who can't tune now would fail again.
        OffersNext = _failedStrums >= FailedStrumsForNext || OffersTuner;
        Text = Explain(strum);
    }

    /// <summary>Counts the time without a strum.</summary>
    /// <returns>Whether there is a new hint.</returns>
    public bool AddSilence(float seconds)
    {
        var before = _silentSeconds;
        _silentSeconds += seconds;
        if (before >= SilenceTimeoutSeconds || _silentSeconds < SilenceTimeoutSeconds)
            return false;
        if (_failedStrums < FailedStrumsForHint)
        {
            Text = "Not heard? Strum nearer, or tune.";
            OffersTuner = true;
        }

        OffersNext = true;
        return true;
    }

    private static string Explain(StrumResult strum) => strum.Fault switch
    {
        StrumFault.OutOfTune when strum.Semitones < 0 => "Your ukulele has sunk. Tune it first?",
        StrumFault.OutOfTune => "Your ukulele sounds high. Tune it first?",
        StrumFault.StringOutOfTune when strum.StringNote > 0 =>
            $"The {NameOf(strum.StringNote)} string has moved. Tune it first?",
        StrumFault.StringOutOfTune => "One string has moved. Tune it first?",
        StrumFault.OpenStrings => "That sounds like open strings. Press the dots.",
        StrumFault.OpenString => $"The {NameOf(strum.StringNote)} string rings open. Press it down.",
        StrumFault.LowString => $"The {NameOf(strum.StringNote)} string sounds low. Press it down, or tune it.",
        StrumFault.OtherString =>
            $"Nearly. Move the finger from the {NameOf(strum.HeldStringNote)} "
                + $"to the {NameOf(strum.StringNote)} string.",
        StrumFault.QuietString =>
            $"The {NameOf(strum.StringNote)} string is still quiet. Press close to the metal bar.",
        StrumFault.TouchedString => $"The {NameOf(strum.StringNote)} string is still quiet. Does a finger touch it?",
        StrumFault.OtherG => TunerAdvice.AskForG(strum.StringNote) + ".",
        StrumFault.NoLowG => "No low G heard. Is it muffled, or a thin string?",
        StrumFault.Noise => "It's loud in here. Strum a little nearer.",
        StrumFault.OtherChord => $"That sounds like {ChordNames.GetPrintedName(strum.Chord ?? "")}.",
        _ => "Not this chord yet. Look at the dots once more.",
    };

    private static string NameOf(int openString) => ChordNames.GetPrintedName(NoteNames.LetterOf(openString));
}
