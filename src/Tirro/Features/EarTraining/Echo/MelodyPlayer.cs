namespace Tirro.EarTraining;

/// <summary>Plays the recording of a tune, or else its notes one by one.</summary>
internal sealed class MelodyPlayer : Behaviour
{
    private float[] _melodyPitches = [];

    /// <summary>The sounds of the single notes, from C up, without sharps and flats.</summary>
    public IReadOnlyList<SoundSource> NotesSources { get; init; } = [];

    /// <summary>Plays the recording of the whole tune. If null, the single notes are played.</summary>
    public SoundSource? MelodySource { get; init; }

    /// <summary>The length of a note in seconds.</summary>
    public float NoteDuration { get; init; } = 0.8f;

    public SceneEvent OnMelodyCompleted { get; init; } = [];

    /// <summary>Raised as a single note starts, with its index in <see cref="NotesSources"/>.</summary>
    public SceneEvent<int> OnNotePlaying { get; } = new();

    /// <summary>Sets the notes, as MIDI numbers.</summary>
    public void SetMelody(int[] melody) => SetMelody(Array.ConvertAll(melody, static pitch => (float)pitch));

    public void SetMelody(float[] melody) => _melodyPitches = melody;

    /// <summary>Plays the tune from its beginning.</summary>
    public void PlayMelody()
    {
        Log.Message("PlayMelody");
        StopMelody();
        StartRoutine(MelodySource is null ? PlayNotes() : PlayRecording(MelodySource));
    }

    public void StopMelody()
    {
        StopAllRoutines();
        MelodySource?.Stop();
    }

    private IEnumerator<Wait> PlayRecording(SoundSource source)
    {
        source.Play();
        yield return Wait.Seconds((float)(source.Clip?.Duration ?? 0));
        OnMelodyCompleted.Raise();
    }

    private IEnumerator<Wait> PlayNotes()
    {
        foreach (var pitch in _melodyPitches)
        {
            var step = (int)MathF.Round(MelodySheetDisplay.SemitonesToNote(pitch));
            if (step < NotesSources.Count)
            {
                NotesSources[step].Play();
                Log.Message($"Playing note {step} pitch={pitch}");
                OnNotePlaying.Raise(step);
            }

            yield return Wait.Seconds(NoteDuration);
        }

        OnMelodyCompleted.Raise();
    }
}
