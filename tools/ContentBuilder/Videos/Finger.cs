using System.Numerics;

namespace ContentBuilder.Videos;

/// <summary>A finger of the hand at the neck. If it lies flat over several strings, it reaches beyond its
/// tip.</summary>
internal readonly record struct Finger(Vector2 Tip, float Reach, float Lift)
{
    public bool IsDown { get; init; }

    /// <summary>Whether the picture says that the finger stays when the chord changes.</summary>
    public bool Stays { get; init; }

    /// <summary>Whether the finger is still where the previous chord needs it, and the next one doesn't.</summary>
    public bool IsLeaving { get; init; }

    /// <summary>The position beside the neck where each finger rests, by its number.</summary>
    public static Vector2[] Rest { get; } = [default, new(370, 102), new(362, 160), new(366, 218), new(376, 272)];

    /// <summary>The position where each finger begins at the hand, by its number.</summary>
    public static Vector2[] Roots { get; } = [default, new(462, 110), new(468, 162), new(466, 214), new(460, 266)];

    public static string[] Names { get; } = ["", "Index finger", "Middle finger", "Ring finger", "Little finger"];

    public static Finger Resting(int number) => new(Rest[number], 0, 0);

    /// <summary>Returns a finger that presses strings down. Each finger is a little lower than the one before it, so
    /// that two in one fret don't hide each other.</summary>
    public static Finger Pressing(int number, Press press, float fretHeight) => new(
        new(Neck.StringAt(press.First), Neck.FretAt(press.Fret, fretHeight) + 5 * (number - 2)),
        Neck.StringAt(press.Last) - Neck.StringAt(press.First), 0)
    {
        IsDown = true,
    };

    public static Finger Between(Finger from, Finger to, float part)
    {
        var eased = part * part * (3 - 2 * part);
        return new(Vector2.Lerp(from.Tip, to.Tip, eased), from.Reach + (to.Reach - from.Reach) * eased,
            MathF.Round(4 * MathF.Sin(MathF.PI * part)) / 4)
        {
            IsDown = true, IsLeaving = from.IsLeaving && !to.IsDown,
        };
    }
}
