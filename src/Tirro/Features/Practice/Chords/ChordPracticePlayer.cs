using Modules.Audio.Strumming;
using Orvo.Music.Instrument;
using Tirro.Shell;

namespace Tirro.Practice;

/// <summary>The sound of a chord, which is created when it is first played.</summary>
public sealed record ChordPracticeReference(string ChordName, Lazy<SoundClip> Clip);

/// <summary>Plays the sound of chords.</summary>
public sealed class ChordPracticePlayer : Behaviour
{
    public required SoundSource AudioSource { get; init; }

    public IReadOnlyList<ChordPracticeReference> ReferenceSounds { get; private set; } = [];

    public SceneEvent OnPlayChordSound { get; } = [];

    /// <summary>Takes the sounds from the strings of an instrument.</summary>
    public void SetInstrument(IStringInstrumentDefinition instrument) => ReferenceSounds =
    [
        .. instrument.Chords.Select(chord => new ChordPracticeReference(
            chord, new(() => StrumSounds.GetDownstroke(instrument, chord)))),
    ];

    public bool HasChord(string chord) => Find(chord) is not null;

    /// <summary>Plays a chord. Sounds that already play continue.</summary>
    public void PlayChord(string chord)
    {
        if (Find(chord) is not { } found)
            return;
        SoundProblem.Show();
        AudioSource.PlayOnce(found.Clip.Value);
        OnPlayChordSound.Raise();
    }

    /// <summary>Prepares a chord for <see cref="PlayClip"/>, and returns whether it has a sound.</summary>
    public bool SetupPlayerForChord(string chord)
    {
        if (Find(chord) is not { } found)
            return false;
        AudioSource.Clip = found.Clip.Value;
        return true;
    }

    /// <summary>Plays the chord that was prepared, and stops one that still sounds.</summary>
    public void PlayClip()
    {
        if (AudioSource.Clip is null)
            return;
        AudioSource.Play();
        OnPlayChordSound.Raise();
    }

    private ChordPracticeReference? Find(string chord) => ReferenceSounds.FirstOrDefault(
        reference => reference.ChordName.Equals(chord, StringComparison.OrdinalIgnoreCase));
}
