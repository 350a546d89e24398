namespace ContentBuilder.Course;

/// <summary>How the band plays one chord after the one before.</summary>
internal sealed record VoiceLeading(
    SliceModel BassNote, SliceModel UkeChord, SliceModel PianoChord, VoiceLeading? Previous)
{
    private const int Octave = 12;
    private const int BassMiddle = 52;
    private const int PianoMiddle = 64;
    private const double Leap = 1;

    /// <summary>What each way of the bass costs, from an octave down to an octave up.</summary>
    private static readonly double[] BassMovements =
    [
        0, 0.5, 0.5, 0.5, 0.5, 0.1, 0.2, 0, 0.1, 0.1, 0, 0, 0.5, 0, 0, 0.1, 0.1, 0, 0.2, 0.1, 0.5, 0.5, 0.1, 0.5, 0,
    ];

    public int TopNote => PianoChord.SecondaryNote;

    public int BottomNote => BassNote.PrimaryNote;

    /// <summary>Of all chords up to here. How one begins doesn't matter.</summary>
    public double Badness { get; } = Previous is null ? 0
        : Previous.Badness + BassMovementBadness(BassNote.PrimaryNote - Previous.BottomNote)
        + Math.Abs(BassNote.PrimaryNote - BassMiddle) / (float)Octave
        + PianoMovementBadness(PianoChord, BassNote.PrimaryNote - Previous.BottomNote, Previous)
        + (PianoChord.SecondaryNote - PianoMiddle) / (float)Octave;

    /// <summary>From the last chord to the first.</summary>
    public IEnumerable<VoiceLeading> ToReverseEnumerable()
    {
        for (var chord = this; chord is not null; chord = chord.Previous)
            yield return chord;
    }

    private static double BassMovementBadness(int interval) =>
        Math.Abs(interval) > Octave ? Leap : BassMovements[interval + Octave];

    /// <summary>The top voice moves little, against the bass, and does move.</summary>
    private static double PianoMovementBadness(SliceModel piano, int bassInterval, VoiceLeading previous)
    {
        var interval = piano.SecondaryNote - previous.TopNote;
        return (interval * bassInterval > 0 ? 0.5 : 0) + 0.025 * interval * interval
            + (piano == previous.PianoChord ? 0.25 : 0);
    }
}
