using System.Numerics;

namespace ContentBuilder.Videos;

/// <summary>A finger of the hand at the neck. One that lies flat reaches further than its tip.</summary>
internal readonly record struct Finger(Vector2 Tip, float Reach, float Lift)
{
    public bool IsDown { get; init; }

    /// <summary>It is told to remain when the chord changes.</summary>
    public bool Stays { get; init; }

    /// <summary>It is still where the former chord has it, and the next one doesn't need it there.</summary>
    public bool IsLeaving { get; init; }

    /// <summary>Where each finger hovers beside the neck, by its number.</summary>
    public static Vector2[] Rest { get; } = [default, new(370, 102), new(362, 160), new(366, 218), new(376, 272)];

    /// <summary>Where each one leaves the hand.</summary>
    public static Vector2[] Roots { get; } = [default, new(462, 110), new(468, 162), new(466, 214), new(460, 266)];

    public static string[] Names { get; } = ["", "Index finger", "Middle finger", "Ring finger", "Little finger"];

    public static Finger Resting(int number) => new(Rest[number], 0, 0);

    /// <summary>Two in one fret would hide each other.</summary>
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
