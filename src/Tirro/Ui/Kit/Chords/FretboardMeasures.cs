namespace Tirro.UI;

/// <summary>From string to string and from fret to fret; everything else on a fretboard follows from these
/// two.</summary>
public readonly record struct FretboardMeasures(float Gap, float Fret)
{
    public const int StringCount = 4;
    public const int FretCount = 4;

    public static readonly FretboardMeasures Library = new(58, 71);
    public static readonly FretboardMeasures Practice = new(62, 70);
    public static readonly FretboardMeasures PlayAlong = new(46, 45);
    public static readonly FretboardMeasures Next = new(26, 26);

    /// <summary>Room for the marks of the strings.</summary>
    public float SpaceAbove => 0.5f * Gap;

    /// <summary>Room for their names.</summary>
    public float SpaceBelow => 0.75f * Gap;

    /// <summary>Of the board: where the first fret begins.</summary>
    public float Top => 0.3f * Gap;

    public Vector2 BoardSize => new(StringCount * Gap, FretCount * Fret + Top);

    /// <summary>The middle of a string, from the left. The chord tables begin with the rightmost one.</summary>
    public float StringX(int index) => (StringCount - 0.5f - index) * Gap;

    /// <summary>The middle of a fret, from the upper edge of the board.</summary>
    public float FretY(int index) => Top + (index + 0.5f) * Fret;
}
