using Modules.Audio;
using Modules.Audio.Strumming;
using Orvo.Music.Instrument;
using Orvo.Music.Strum;
using Tirro.Model;

namespace Tirro.Practice;

/// <summary>The sound of a strumming page: the pattern, played on a ukulele in the learner's own tuning, and the clicks
/// of the metronome.</summary>
internal sealed class StrumSound
{
    private IStringInstrumentDefinition? _instrument;

    /// <summary>Plays the strokes of the pattern.</summary>
    public Strumminator Strokes { get; } = Build(usesMetronome: false);

    public Strumminator Clicks { get; } = Build(usesMetronome: true);

    public void SetInstrument(IStringInstrumentDefinition instrument)
    {
        if (_instrument == instrument)
            return;
        _instrument = instrument;
        LoadStrokes().LogErrors();
    }

    /// <summary>Prepares a pattern, which doesn't play yet.</summary>
    /// <param name="song">The tempo and the metre.</param>
    public void Prepare(StrummingPattern pattern, SongAttributes song, string[] chords)
    {
        Strokes.ChordsList = [.. chords.Distinct()];
        Strokes.Clips = [.. Strokes.ChordsList.SelectMany(PackagedSounds.GetStrokes)];
        Strokes.Init();
        LoadStrokes().LogErrors();
        Strokes.GenerateStrumming(song, pattern, chords);
        // The clicks only sound on the beats.
        Clicks.Init();
        Clicks.GenerateStrumming(
            song, new StrummingPattern(
                pattern.Strokes.Select(static _ => new Stroke(StrokeType.None, 0)), pattern.Duration, ""), []);
    }

    private static Strumminator Build(bool usesMetronome) => new()
    {
        Aud = new() { IsLooping = true }, AlternatesChords = true, UseMetronome = usesMetronome, SamplesPerChord = 3,
        MetronomeSamples = PackagedSounds.Clicks,
    };

    /// <summary>Loads strokes that sound like the learner's own tuning, in place of the standard recordings.</summary>
    private async Task LoadStrokes()
    {
        var chords = Strokes.ChordsList;
        if (_instrument is not { } instrument || chords.Count == 0)
            return;
        var strokes = await Task.Run(
            () => chords.SelectMany(chord => StrumSounds.GetStrokes(instrument, chord)).ToArray());
        // There is nothing to do if the pattern or the tuning has changed meanwhile, or if the recordings in use fit.
        if (!Strokes.Exists || instrument != _instrument || chords != Strokes.ChordsList
            || strokes.SequenceEqual(Strokes.Clips))
        {
            return;
        }

        Strokes.Clips = strokes;
        Strokes.Init();
    }
}
