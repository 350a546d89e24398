namespace Tirro.UI;

/// <summary>The distances between strings and between frets, from which all other sizes of a fretboard
/// follow.</summary>
public readonly record struct FretboardMeasures(float Gap, float Fret)
{
    public const int StringCount = 4;
    public const int FretCount = 4;

    public static readonly FretboardMeasures Library = new(58, 71);
    public static readonly FretboardMeasures Practice = new(62, 70);
    public static readonly FretboardMeasures PlayAlong = new(46, 45);

    /// <summary>For the small diagram of the chord that comes next.</summary>
    public static readonly FretboardMeasures Next = new(26, 26);

    /// <summary>The space for marks above the strings.</summary>
    public float SpaceAbove => 0.5f * Gap;

    /// <summary>The space for the names below the strings.</summary>
    public float SpaceBelow => 0.75f * Gap;

    /// <summary>The y at which the first fret begins.</summary>
    public float Top => 0.3f * Gap;

    public Vector2 BoardSize => new(StringCount * Gap, FretCount * Fret + Top);

    /// <summary>The x of a string's centre. In chord tables, index 0 is the rightmost string.</summary>
    public float StringX(int index) => (StringCount - 0.5f - index) * Gap;

    /// <summary>The y of a fret's centre.</summary>
    public float FretY(int index) => Top + (index + 0.5f) * Fret;
}
