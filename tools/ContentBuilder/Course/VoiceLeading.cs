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

    private double? _badness;

    public int TopNote => PianoChord.SecondaryNote;

    public int BottomNote => BassNote.PrimaryNote;

    /// <summary>Of all chords up to here.</summary>
    public double Badness => _badness ??= ComputeBadness();

    public double BassMovementBadness =>
        Math.Abs(BassInterval) > Octave ? Leap : BassMovements[BassInterval + Octave];

    public double BassPositionBadness => Math.Abs(BottomNote - BassMiddle) / (float)Octave;

    /// <summary>The top voice moves little, against the bass, and does move.</summary>
    public double PianoMovementBadness
    {
        get
        {
            var interval = TopNote - (Previous?.TopNote ?? TopNote);
            return (interval * BassInterval > 0 ? 0.5 : 0) + 0.025 * interval * interval
                + (PianoChord == Previous?.PianoChord ? 0.25 : 0);
        }
    }

    public double PianoPositionBadness => (TopNote - PianoMiddle) / (float)Octave;

    private int BassInterval => BottomNote - (Previous?.BottomNote ?? BottomNote);

    /// <summary>How a progression begins doesn't matter.</summary>
    public double ComputeBadness() => Previous is null ? 0
        : Previous.Badness + BassMovementBadness + BassPositionBadness + PianoMovementBadness + PianoPositionBadness;

    /// <summary>From the last chord to the first.</summary>
    public IEnumerable<VoiceLeading> ToReverseEnumerable()
    {
        for (var chord = this; chord is not null; chord = chord.Previous)
            yield return chord;
    }
}
