using Support.Sounds;
using Tirro.PlayAlong;
using Sound = Support.Sounds.Sound;

namespace Support.Measures;

/// <summary>A microphone that hears the page of a song from a loudspeaker, in a room with some noise. A learner may
/// strum on each beat.</summary>
/// <param name="echo">How loud the page is in the microphone, relative to its samples.</param>
/// <param name="level">How loud the learner strums; 0 for a silent one.</param>
/// <param name="seconds">The maximum time.</param>
/// <param name="hasDropouts">Whether the computer is too busy to mix all of the song in time.</param>
internal sealed class PageMicrophone(
    HeadlessHost host, TirrookeViewContent page, float echo, double level, double seconds,
    bool hasDropouts = false)
{
    /// <summary>The seconds until the microphone hears what is played. One more frame is added.</summary>
    private const double DelaySeconds = 0.07;

    private const int BeatsPerBar = 4;
    private const int MinFramesBetweenDropouts = 120;
    private const double StrumSeconds = 0.8;
    private const double SungSeconds = 0.5;

    private readonly float[] _room = Noise.Pink(seconds, 0.0005);
    private readonly Queue<float> _delayed = new(new float[(int)(DelaySeconds * Sound.Rate)]);
    private readonly NylonStrings _strings = new(1);
    private readonly Random _random = new(1);

    /// <summary>The frames until the output has no samples.</summary>
    private double _framesToDropout = hasDropouts ? MinFramesBetweenDropouts : double.PositiveInfinity;

    private int _position;
    private int? _lastBeat;

    /// <summary>The position at which the last beat began, in samples.</summary>
    private int _lastBeatPosition;

    /// <summary>How the loudspeaker and the room change a sample of the page.</summary>
    public Func<float, float> Loudspeaker { get; init; } = static sample => sample;

    /// <summary>The chord that the learner plays all the time; null for the right ones.</summary>
    public string? Chord { get; init; }

    /// <summary>The seconds from a beat to each strum. One before the beat has a negative number.</summary>
    public double[] StrumOffsets { get; init; } = [0];

    /// <summary>Whether the learner strums only when the chord changes.</summary>
    public bool IsOnceAChord { get; init; }

    public Hand? Hand { get; init; }

    /// <summary>How loud the learner sings the chord's notes, one a beat and an octave lower.</summary>
    public double VoiceLevel { get; init; }

    /// <summary>What else is heard in the room.</summary>
    public float[] Surroundings { init => _room.Add(value); }

    public void Step(int frames)
    {
        for (var i = 0; i < frames; i++)
        {
            host.PlayedSamples = [];
            host.OutputSpeed = AdvanceToDropout();
            host.StepWithoutDrawing();
            if (level > 0 && page.TransportControl is { Transporting: true } song)
                StrumAt((int)Math.Floor(song.Position * BeatsPerBar + 0.01));
            host.PlayIntoMicrophone(RecordFrame(host.PlayedSamples));
        }
    }

    /// <summary>Counts the frames until the next dropout.</summary>
    /// <returns>The part of this frame that is mixed in time.</returns>
    private double AdvanceToDropout()
    {
        if (--_framesToDropout > 0)
            return 1;
        _framesToDropout = MinFramesBetweenDropouts * (1 + 3 * _random.NextDouble());
        return _random.NextDouble();
    }

    private float[] RecordFrame(List<float> played)
    {
        var frame = new float[Sound.Rate / 60];
        for (var i = 0; i < frame.Length; i++)
        {
            _delayed.Enqueue(2 * i + 1 < played.Count ? (played[2 * i] + played[2 * i + 1]) / 2 : 0);
            frame[i] = Loudspeaker(echo * _delayed.Dequeue()) + _room[_position++];
        }

        return frame;
    }

    private void StrumAt(int beat)
    {
        if (beat <= _lastBeat)
            return;
        var beatSamples = _lastBeat is null ? 0 : _position - _lastBeatPosition;
        _lastBeat = beat;
        _lastBeatPosition = _position;
        foreach (var offset in StrumOffsets)
        {
            // A strum before a beat begins during the one before it. The first beat has none.
            if (offset >= 0 || beatSamples == 0)
                PlayStrum(beat, (double)_position / Sound.Rate + Math.Max(0, offset));
            else
                PlayStrum(beat + 1, (double)(_position + beatSamples) / Sound.Rate + offset);
        }
    }

    private void PlayStrum(int beat, double time)
    {
        var chord = page.Content!.Sections.SelectMany(static bar => bar.Chords)
            .LastOrDefault(chord => chord.Position < (beat + 0.1) / BeatsPerBar);
        if (beat < 0 || IsOnceAChord && chord?.Position < (beat - 0.1) / BeatsPerBar)
            return;
        if (Strum.Chords.FirstOrDefault(shape => shape.Name == (Chord ?? chord?.Id)).Frets is not { } frets)
            return;
        var notes = Strum.Notes(Strum.Standard, frets);
        var strum = Strum.Play(notes, _strings.Play, StrumSeconds, beat, Hand);
        _room.Add(strum.WithStruckLevel(level), time);
        if (VoiceLevel > 0)
            _room.Add(Speech.Sing(notes[beat % notes.Length] - 12, SungSeconds, VoiceLevel, beat), time);
    }
}
