namespace ContentBuilder.Course;

/// <summary>How the band plays a chord, with a rating of the change from the previous one. Lower is better.</summary>
internal sealed record VoiceLeading(
    SliceModel BassNote, SliceModel UkeChord, SliceModel PianoChord, VoiceLeading? Previous)
{
    private const int Octave = 12;
    private const int BassMiddle = 52;
    private const int PianoMiddle = 64;
    private const double Leap = 1;

    /// <summary>The rating of each interval of the bass, from an octave down to an octave up.</summary>
    private static readonly double[] BassMovements =
    [
        0, 0.5, 0.5, 0.5, 0.5, 0.1, 0.2, 0, 0.1, 0.1, 0, 0, 0.5, 0, 0, 0.1, 0.1, 0, 0.2, 0.1, 0.5, 0.5, 0.1, 0.5, 0,
    ];

    private double? _badness;

    public int TopNote => PianoChord.SecondaryNote;

    public int BottomNote => BassNote.PrimaryNote;

    /// <summary>The sum for all chords up to this one.</summary>
    public double Badness => _badness ??= ComputeBadness();

    public double BassMovementBadness =>
        Math.Abs(BassInterval) > Octave ? Leap : BassMovements[BassInterval + Octave];

    public double BassPositionBadness => Math.Abs(BottomNote - BassMiddle) / (float)Octave;

    /// <summary>Rates the top note of the piano. It should move a little, and in the opposite direction of the
    /// bass.</summary>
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

    /// <summary>Rates the chords up to this one. The first one isn't rated.</summary>
    public double ComputeBadness() => Previous is null ? 0
        : Previous.Badness + BassMovementBadness + BassPositionBadness + PianoMovementBadness + PianoPositionBadness;

    /// <summary>Returns the chords from the last one to the first.</summary>
    public IEnumerable<VoiceLeading> ToReverseEnumerable()
    {
        for (var chord = this; chord is not null; chord = chord.Previous)
            yield return chord;
    }
}
