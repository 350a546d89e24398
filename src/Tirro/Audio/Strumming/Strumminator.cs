using Modules.Content.Music;
using Orvo.AssetManagement;
using Orvo.Music;
using Orvo.Music.Strum;

namespace Modules.Audio.Strumming;

/// <summary>Plays a strumming pattern as a loop, with chords, or with clicks if there are none.</summary>
public sealed partial class Strumminator : Behaviour
{
    /// <summary>How long a tempo has to stay before its loop is mixed, since a slider passes many.</summary>
    private const float SettleSeconds = 0.05f;

    /// <summary>The number of samples that are used of each click.</summary>
    private const int ClickSamples = 16000;

    /// <summary>Patterns with this many strokes last two bars.</summary>
    private const int LongPatternStrokes = 16;

    /// <summary>The tempo below which the pattern "strum-8-2" gets clicks on half beats.</summary>
    private const float SlowTempo = 70;
    private const float MinLeadSeconds = 0.13f;

    private float[][] _chordSamples = [];
    private float[][] _clickSamples = [];
    private List<AssetHandle<SoundClip>> _loadedChordSamples = [];
    private IReadOnlyList<Stroke> _strokes = [];
    private MetronomeType _metronomeType = MetronomeType.FourFour;
    private int _patternBeats = 4;

    /// <summary>The strokes in a beat.</summary>
    private int _strokesPerBeat = 2;
    private int[] _selectedChords = [];
    private float _tempo = 120;

    /// <summary>The length of the loop in seconds.</summary>
    private double _loopSeconds;

    /// <summary>The time at which the loop would have started, if it had always had the current tempo.</summary>
    private double _loopStartTime;

    /// <summary>The time from which a loop in a new tempo is heard.</summary>
    private double _entryTime;
    private bool _isMixed;

    /// <summary>Whether a loop in a new tempo still has to be mixed.</summary>
    private bool _isLoopPending;

    /// <summary>The seconds until a new loop is heard, so that it can start on the beat.</summary>
    public static float LeadSeconds =>
        Math.Max(MinLeadSeconds, (float)Stage.Running.Mixer.LookaheadSeconds + SettleSeconds);

    /// <summary>Plays the loop.</summary>
    public required SoundSource Aud { get; init; }

    public bool UseMetronome { get; init; } = true;

    /// <summary>The chords for which there are samples.</summary>
    public List<string> ChordsList { get; set; } = [];

    /// <summary>The samples, in the order of <see cref="ChordsList"/>: for each chord down, up and muted.</summary>
    public IReadOnlyList<SoundClip> Clips { get; set; } = [];

    /// <summary>The clicks: accent, second accent and plain.</summary>
    public required IReadOnlyList<SoundClip> MetronomeSamples { get; init; }

    public int ChordSampleLengthSeconds { get; init; } = 2;

    public int SampleRate { get; init; } = 44100;

    /// <summary>The number of clips for each chord. Patterns with muted strokes need 3.</summary>
    public int SamplesPerChord { get; init; } = 2;

    /// <summary>The song's tempo, in whole beats a minute.</summary>
    public int OriginalTempo { get; private set; }

    /// <summary>The current tempo, in beats a minute.</summary>
    public float Tempo => _tempo;

    public string? SelectedChordName => PlayedChords.Count == 0 ? null : PlayedChords[ChordIndexAt(Time)];

    /// <summary>Whether each round of the pattern plays the next chord. Otherwise all play the first one with
    /// samples.</summary>
    public bool AlternatesChords { get; init; }

    public IReadOnlyList<string> PlayedChords { get; private set; } = [];

    public bool IsPlaying => _isLoopPending || Aud.IsPlaying;

    /// <summary>The position in the loop, in seconds. It advances while a loop in another tempo waits to
    /// start.</summary>
    public float Time => (float)(_isLoopPending || Now < _entryTime ? (Now - _loopStartTime) % _loopSeconds : Aud.Time);

    private static double Now => Stage.Running.Clock.UnscaledTime;

    /// <summary>The seconds between two strokes.</summary>
    private float SecondsPerStroke => 60 / _tempo / _strokesPerBeat;

    /// <summary>Reads the samples in <see cref="Clips"/>. A playing loop continues with them.</summary>
    public void Init()
    {
        _chordSamples = [.. Clips.Select(clip => ReadBeginning(clip, SampleRate * ChordSampleLengthSeconds))];
        _clickSamples = [.. MetronomeSamples.Select(static clip => ReadBeginning(clip, ClickSamples))];
        if (_loopSeconds > 0)
            ApplyTempo(_tempo);
    }

    /// <summary>Sets the pattern and the chords, in the song's tempo. Chords without samples are left out.</summary>
    public void GenerateStrumming(ISongMusicAttributes song, IStrummingPattern pattern, IEnumerable<string> chords) =>
        Generate(song.Tempo, song.Strum, song.TimeSignature, pattern, chords);

    /// <summary>Sets the pattern and the chords without a song, in 4/4.</summary>
    public void GenerateStrumming(float tempo, string strumId, IStrummingPattern pattern, IEnumerable<string> chords) =>
        Generate(tempo, strumId, new(4, 4, 0), pattern, chords);

    /// <summary>Returns the index in <see cref="PlayedChords"/> of the chord at this second of the loop.</summary>
    public int ChordIndexAt(float second) =>
        (int)(second * _tempo / 60 / _patternBeats) % Math.Max(1, PlayedChords.Count);

    /// <summary>Changes the tempo to a part of the original one, from 0 to 1.</summary>
    public void ChangeTempo(float fraction) => ChangeTempoUnclamped(Math.Clamp(fraction, 0, 1));

    /// <summary>Changes the tempo relative to the original one, which may be exceeded. Ignores 0.</summary>
    public void ChangeTempoUnclamped(float fraction)
    {
        var tempo = fraction * OriginalTempo;
        // Keeps the last tempo, since 0 would make an infinite loop.
        if (!(tempo > 0))
            return;
        ApplyTempo(tempo);
    }

    public void Play()
    {
        Stop();
        if (!_isMixed)
            MixLoop();
        Aud.Play();
    }

    public void Stop()
    {
        Aud.Stop();
        _isLoopPending = false;
        _entryTime = 0;
    }

    /// <summary>Loads the samples of other chords. They are used after <see cref="Init"/>.</summary>
    public Promise LoadChordsClips(IReadOnlyList<string> chords, IReadOnlyList<string> clipKeys)
    {
        Release();
        List<AssetHandle<SoundClip>> handles = [];
        // Loaded separately, to keep the order of the chords.
        var clips = clipKeys.Select(key =>
        {
            var found = AssetLoader.LoadMultiple<SoundClip>([key], out var handle);
            handles.Add(handle);
            return found;
        }).ToArray();
        _loadedChordSamples = handles;
        Promise loaded = new();
        Promise.All(clips).Then(found =>
        {
            // Other samples may have been requested meanwhile.
            if (_loadedChordSamples == handles)
            {
                ChordsList = [.. chords];
                Clips = [.. found.SelectMany(static clips => clips)];
            }
            loaded.Resolve();
        }).Catch(error =>
        {
            var lines = chords.Zip(clipKeys, static (chord, key) => $"{chord}:{key}");
            Log.Error("Failed to load chord samples: " + string.Join('\n', lines));
            loaded.TryReject(error);
        });
        return loaded;
    }

    protected override void UpdateStep()
    {
        if (_isLoopPending && Now >= _entryTime - LeadSeconds + SettleSeconds)
            StartWaitingLoop();
    }

    protected override void DisableStep() => Stop();

    protected override void DestroyStep() => Release();

    private static float[] ReadBeginning(SoundClip clip, int length)
    {
        var samples = new float[length];
        clip.Read(samples.AsSpan(0, Math.Min(length, clip.Frames)), 0);
        return samples;
    }

    private void Generate(
        float tempo, string? strumId, TimeSignature metre, IStrummingPattern pattern, IEnumerable<string> chords)
    {
        OriginalTempo = (int)tempo;
        _patternBeats = pattern.Duration;
        _strokes = pattern.Strokes;
        _strokesPerBeat = _strokes.Count / _patternBeats;
        _metronomeType = ChooseMetronome(tempo, strumId, metre);
        var playableChords = chords.Select(chord => ChordsList.IndexOf(chord)).Where(static i => i >= 0);
        _selectedChords = [.. AlternatesChords ? playableChords : playableChords.Take(1)];
        PlayedChords = [.. _selectedChords.Select(i => ChordsList[i])];
        ChangeTempoUnclamped(1);
    }

    private MetronomeType ChooseMetronome(float tempo, string? strumId, TimeSignature metre)
    {
        if (strumId == "strum-8-2" && tempo < SlowTempo)
            return MetronomeType.DoubleSpeed;
        if (_strokes.Count == LongPatternStrokes)
            return MetronomeType.DoubleLength;
        if (strumId == "strum-3-1")
            return MetronomeType.ThreeFour;
        switch (metre.Beats, metre.BeatType)
        {
            case (3, 4): return MetronomeType.ThreeFour;
            case (4, 4): return MetronomeType.FourFour;
            case (6, 8): return MetronomeType.SixEight;
        }

        Log.Warning($"No metronome for {metre.Beats}/{metre.BeatType}");
        return MetronomeType.FourFour;
    }

    private void Release()
    {
        foreach (var handle in _loadedChordSamples)
            handle.Release();
        _loadedChordSamples = [];
    }
}
