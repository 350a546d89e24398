namespace Cairnel.Analysis;

/// <summary>The measurement of a sounding string.</summary>
internal readonly record struct StringReading
{
    public const double UsualStiffness = 4e-5;

    /// <summary>The frequency of the lowest partial, in hertz.</summary>
    public double Frequency { get; init; }

    /// <summary>The inharmonicity: how far the partials lie above the multiples of the lowest one. <see
    /// cref="PartialFrequency"/> has the formula.</summary>
    public double Stiffness { get; init; }

    /// <summary>The change of the pitch within the window, in cents.</summary>
    public double Drift { get; init; }

    /// <summary>The part of the string's power that the fundamental has, without background noise.</summary>
    public double FundamentalShare { get; init; }

    /// <summary>The ratio of the power at the end of the window to that at its beginning.</summary>
    public double PowerRatio { get; init; }

    /// <summary>2 or 3 if almost only every second or third partial sounds, otherwise 1. Then the string's real pitch
    /// is that multiple of the frequency.</summary>
    public int Multiple { get; init; }

    /// <summary>The length of the window, in seconds.</summary>
    public double WindowSeconds { get; init; }

    /// <summary>The seconds since the string was struck, limited by the samples in the history.</summary>
    public double SecondsSinceOnset { get; init; }

    /// <summary>The power of the string.</summary>
    public double Power { get; init; }

    /// <summary>The power of the whole signal.</summary>
    public double TotalPower { get; init; }

    /// <summary>The part of the signal's power that belongs to the string.</summary>
    public double PowerShare => TotalPower > 0 ? Math.Min(1, Power / TotalPower) : 0;

    /// <summary>The MIDI note, with a fraction.</summary>
    public double Note => 69 + 12 * Math.Log2(Frequency / 440);

    /// <summary>Returns the frequency of a partial in hertz; 1 is the lowest partial.</summary>
    public double PartialFrequency(int n) => n * Frequency * (1 + Stiffness * (n * n - 1) / 2);

    /// <summary>Whether two frequencies are less than 0.04 octaves apart, which is half a semitone.</summary>
    public static bool AreNear(double first, double second) => Math.Abs(Math.Log2(first / second)) < 0.04;
}
