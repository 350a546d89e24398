using Modules.Audio;

namespace Tirro.Practice;

/// <summary>How a chord has to sound.</summary>
public sealed record ChordPracticeReference(string ChordName, Lazy<SoundClip> Clip);

/// <summary>Lets the learner hear the chords.</summary>
public sealed class ChordPracticePlayer : Behaviour
{
    public required SoundSource AudioSource { get; init; }

    public IReadOnlyList<ChordPracticeReference> ReferenceSounds { get; init; } =
        [.. PackagedSounds.Chords.Select(static sound => new ChordPracticeReference(sound.Name, sound.Packed))];

    public SceneEvent OnPlayChordSound { get; } = [];

    public bool HasChord(string chord) => Find(chord) is not null;

    /// <summary>Beside whatever sounds already.</summary>
    public void PlayChord(string chord)
    {
        if (Find(chord) is not { } found)
            return;
        AudioSource.PlayOnce(found.Clip.Value);
        OnPlayChordSound.Raise();
    }

    public bool SetupPlayerForChord(string chord)
    {
        if (Find(chord) is not { } found)
            return false;
        AudioSource.Clip = found.Clip.Value;
        return true;
    }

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
