/*
 * Names common chords, scales, modes and intervals as sets of semitones above a root at 0. Chords
 * and the basic scales are built once, when the type is initialised, in the order in which they
 * stand here, so an initializer that reads another set must come after it. Modes and intervals are
 * computed at each access, the modes from a finished scale.
 */
namespace Tamsil.Theory;

public readonly partial record struct PitchClassSet
{
    /// <summary>
    /// The zeroed value, so a new array of this type is filled with it.
    /// </summary>
    public static PitchClassSet None => default;
    public static PitchClassSet All => new(FullMask);

    public static PitchClassSet MajorTriad { get; } = FromNotes(0, 4, 7);
    public static PitchClassSet MinorTriad { get; } = FromNotes(0, 3, 7);
    public static PitchClassSet AugmentedTriad { get; } = FromNotes(0, 4, 8);
    public static PitchClassSet DiminishedTriad { get; } = FromNotes(0, 3, 6);
    public static PitchClassSet Dominant7 { get; } = FromNotes(0, 4, 7, 10);
    /// <summary>
    /// Notes beyond the octave count on from 12: the ninth is 14, which is 12 + 2.
    /// </summary>
    public static PitchClassSet Dominant9 { get; } = FromNotes(0, 4, 7, 10, 14);
    /// <summary>
    /// The eleventh, 17, is left out here and in Major13; Minor11 has it.
    /// </summary>
    public static PitchClassSet Dominant13 { get; } = FromNotes(0, 4, 7, 10, 14, 21);
    public static PitchClassSet Minor7 { get; } = FromNotes(0, 3, 7, 10);
    public static PitchClassSet Minor9 { get; } = FromNotes(0, 3, 7, 10, 14);
    public static PitchClassSet Minor11 { get; } = FromNotes(0, 3, 7, 10, 14, 17);
    public static PitchClassSet Major7 { get; } = FromNotes(0, 4, 7, 11);
    public static PitchClassSet Major9 { get; } = FromNotes(0, 4, 7, 11, 14);
    public static PitchClassSet Major13 { get; } = FromNotes(0, 4, 7, 11, 14, 21);
    public static PitchClassSet HalfDiminished7 { get; } = FromNotes(0, 3, 6, 10);
    /// <summary>
    /// Its notes are evenly spaced, three semitones apart, so each of them could be the root. The
    /// same holds for AugmentedTriad, with steps of four.
    /// </summary>
    public static PitchClassSet Diminished7 { get; } = FromNotes(0, 3, 6, 9);

    public static PitchClassSet MajorScale { get; } = FromNotes(0, 2, 4, 5, 7, 9, 11);
    public static PitchClassSet MinorScale { get; } = FromNotes(0, 2, 3, 5, 7, 8, 10);
    /// <summary>
    /// Differs from MinorScale only in its raised sixth and seventh, 9 and 11; the harmonic minor
    /// raises just the seventh.
    /// </summary>
    public static PitchClassSet MelodicMinorScale { get; } = FromNotes(0, 2, 3, 5, 7, 9, 11);
    public static PitchClassSet HarmonicMinorScale { get; } = FromNotes(0, 2, 3, 5, 7, 8, 11);

    /// <summary>The whole-tone scale.</summary>
    public static PitchClassSet HexatonicScale { get; } = FromNotes(0, 2, 4, 6, 8, 10);

    /// <summary>The diminished scale that begins with a half step.</summary>
    public static PitchClassSet HalfDiminishedScale { get; } = FromNotes(0, 1, 3, 4, 6, 7, 9, 10);

    // The modes are the major scale from another step on.
    public static PitchClassSet IonianScale => MajorScale;
    /// <summary>
    /// The argument is minus the distance of the mode's first note from the major root. Here 2
    /// moves to 0 and 0 wraps round to 10, which gives 0, 2, 3, 5, 7, 9, 10.
    /// </summary>
    public static PitchClassSet Dorian => MajorScale.Rotate(-2);
    public static PitchClassSet Phrygian => MajorScale.Rotate(-4);
    public static PitchClassSet Lydian => MajorScale.Rotate(-5);
    public static PitchClassSet Mixolydian => MajorScale.Rotate(-7);

    /// <summary>The Aeolian mode.</summary>
    public static PitchClassSet Aiolean => MajorScale.Rotate(-9);

    public static PitchClassSet Locrian => MajorScale.Rotate(-11);
    /// <summary>
    /// Starts from the fourth step of the melodic minor, not the major scale, which gives 0, 2, 4,
    /// 6, 7, 9, 10.
    /// </summary>
    public static PitchClassSet LydianDominant => MelodicMinorScale.Rotate(-5);

    // An interval is represented by its upper note.
    public static PitchClassSet UnisonInterval => FromNotes(0);
    /// <summary>
    /// The root is not passed, whereas Note.IntervalWith builds its set from 0 and the distance.
    /// </summary>
    public static PitchClassSet MinorSecondInterval => FromNotes(1);
    public static PitchClassSet MajorSecondInterval => FromNotes(2);
    public static PitchClassSet MinorThirdInterval => FromNotes(3);
    public static PitchClassSet MajorThirdInterval => FromNotes(4);

    /// <summary>The perfect fourth.</summary>
    public static PitchClassSet PureFourthInterval => FromNotes(5);

    public static PitchClassSet AugmentedFourthInterval => FromNotes(6);
    /// <summary>
    /// Built from the same note as the augmented fourth, so the set can't tell the two spellings
    /// apart.
    /// </summary>
    public static PitchClassSet DiminishedFifthInterval => FromNotes(6);

    /// <summary>The perfect fifth.</summary>
    public static PitchClassSet PureFifthInteval => FromNotes(7);

    public static PitchClassSet MinorSixthInterval => FromNotes(8);
    public static PitchClassSet MajorSixthInterval => FromNotes(9);
    public static PitchClassSet MinorSeventhInterval => FromNotes(10);
    public static PitchClassSet MajorSeventhInterval => FromNotes(11);
}
