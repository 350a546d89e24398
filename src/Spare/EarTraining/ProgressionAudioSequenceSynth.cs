using Orvo.Remoting.Analytics;

namespace Tirro.EarTraining;

/// <summary>Creates sounds from sequences of chords.</summary>
internal interface IAudioSequenceSynth
{
    /// <summary>Returns the sound of a chord progression, given as text.</summary>
    SoundClip AudioClip(string label);

    /// <summary>Returns the sound of these chords.</summary>
    SoundClip ConcatSequence(string[] sequence);

    /// <summary>The number of instruments.</summary>
    int GroupCount { get; }

    /// <summary>The index of the instrument that plays.</summary>
    int ActiveGroupIndex { get; set; }
}

/// <summary>Plays a chord progression from its text, with one of several instruments.</summary>
internal sealed class ProgressionAudioSequenceSynth(params IReadOnlyList<SliceSampler> samplers)
    : Component, IAudioSequenceSynth
{
    private (string? Label, SoundClip? Clip) _cached;
    private int _activeGroupIndex;

    /// <summary>The time in which one chord fades into the next, in milliseconds.</summary>
    public int CrossfadeOverlapMs { get; init; } = 10;

    public int EndFadeoutMs { get; init; } = 500;

    /// <summary>The sample rate in Hz.</summary>
    public int Frequency { get; init; } = 44100;

    public int GroupCount => samplers.Count;

    /// <summary>The index of the instrument, limited to those that exist.</summary>
    public int ActiveGroupIndex
    {
        get => _activeGroupIndex;
        set => (_activeGroupIndex, _cached) = (Math.Clamp(value, 0, GroupCount - 1), default);
    }

    public SoundClip AudioClip(string label)
    {
        Analytics.Track("progression_audio_clip", "label", label);
        if (_cached.Clip is { } clip && _cached.Label == label)
            return clip;
        clip = ConcatSequence(ProgressionSynth.ParseProgression(label));
        _cached = (label, clip);
        return clip;
    }

    public SoundClip ConcatSequence(string[] sequence)
    {
        var sampler = samplers[_activeGroupIndex];
        sampler.InitAudioData();
        return new(
            ProgressionSynth.ConcatSlices(
                sampler, sequence, Frequency * CrossfadeOverlapMs / 1000, Frequency * EndFadeoutMs / 1000),
            1, Frequency);
    }
}
