/*
 * Defines each lasting instrument as a Tone: a function that gives the strength of an overtone
 * from its frequency and number, and settings for attack, pitch and breath. Table fixes the
 * strengths by number, whereas Below and Peak shape them by frequency, so that the timbre changes
 * with the pitch. Initialisers run in the order of the text, so Voices has to stay below the tones
 * it holds, or it would hold nulls.
 */
namespace ContentBuilder.Playing;

/// <summary>Instruments whose tone lasts.</summary>
internal static class Tones
{
    /// <summary>
    /// Tone divides the strengths by their common power, so only their ratios matter here, not
    /// their sum.
    /// </summary>
    public static Tone Whistle { get; } = new(Table(1, 0.24, 0.11, 0.035)) { Air = 0.03, Rise = 0.035, Fall = 0.05 };

    public static Tone Flute { get; } = new(Table(1, 0.42, 0.2, 0.05, 0.03)) { Air = 0.035, Shake = 0.16, Rise = 0.05 };

    /// <summary>
    /// Even overtones get a tenth of the strength of odd ones: before the border takes its part,
    /// the second has 0.05 and the third 0.33.
    /// </summary>
    public static Tone Clarinet { get; } =
        new(static (frequency, n) => (n % 2 == 1 ? 1.0 : 0.1) / n * Below(frequency, 2600))
        {
            Rise = 0.035, Shake = 0.07, Highest = 82,
        };

    public static Tone Horn { get; } = new(static (frequency, n) => Math.Pow(n, -0.7) * Below(frequency, 1100))
    {
        Rise = 0.05, Shake = 0.09, Highest = 82,
    };

    public static Tone Saxophone { get; } = new(static (frequency, n) => Math.Pow(n, -0.6) * Below(frequency, 1500))
    {
        Rise = 0.04, Scoop = 0.3, Shake = 0.14, Air = 0.05, Highest = 82,
    };

    /// <summary>
    /// The flat power keeps high overtones strong: the tenth has 0.63 of the first before the
    /// border, against 0.25 in the saxophone.
    /// </summary>
    public static Tone Trumpet { get; } = new(static (frequency, n) => Math.Pow(n, -0.2) * Below(frequency, 1900))
    {
        Rise = 0.03, Scoop = 0.4, Air = 0.03,
    };

    public static Tone Harmonica { get; } = new(static (frequency, n) => Math.Pow(n, -0.6) * Below(frequency, 2800))
    {
        Together = [-3, 4], Rise = 0.045, Scoop = 0.5, Shake = 0.1, Air = 0.05,
    };

    /// <summary>
    /// The two reeds lie 13 hundredths of a half tone apart, which beats about 3.3 times a second
    /// at 440 Hz. A wider pair beats faster.
    /// </summary>
    public static Tone Accordion { get; } = new(static (frequency, n) => Math.Pow(n, -0.7) * Below(frequency, 2600))
    {
        Together = [-6, 7], Rise = 0.06, Shake = 0,
    };

    /// <summary>
    /// The zeros silence the fifth and seventh overtones; they must stay, since the position in the
    /// list is the overtone's number.
    /// </summary>
    public static Tone Organ { get; } = new(Table(1, 0.6, 0.35, 0.25, 0, 0.14, 0, 0.1))
    {
        Together = [-2, 2], Rise = 0.03, Fall = 0.12, Shake = 0.05,
    };

    /// <summary>Lips closed, so only the lowest of the mouth's own tones are left.</summary>
    public static Tone Choir { get; } = new(static (frequency, n) =>
        Math.Pow(n, -1.1)
            * (Peak(frequency, 330, 160) + 0.22 * Peak(frequency, 870, 170) + 0.05 * Peak(frequency, 2300, 300)))
    {
        // Tone plays four detuned voices, each at half the gain, because it divides by the root of
        // their number.
        Together = [-11, -4, 3, 9], Rise = 0.16, Fall = 0.22, Shake = 0.16, Air = 0.015,
    };

    /// <summary>
    /// The peaks stay at their frequencies whatever the note, like the resonances of a body. The
    /// 0.3 keeps overtones between them audible.
    /// </summary>
    public static Tone Fiddle { get; } = new(static (frequency, n) =>
        1.0 / n * Below(frequency, 4500) * (0.3 + Peak(frequency, 460, 180) + 0.9 * Peak(frequency, 1100, 400)
            + 0.8 * Peak(frequency, 2600, 800)))
    {
        Rise = 0.07, Fall = 0.1, Shake = 0.2, Air = 0.05, Glide = 0.02, Scoop = 0.3,
    };

    public static Tone Cello { get; } = new(static (frequency, n) =>
        1.0 / n * Below(frequency, 2600) * (0.35 + Peak(frequency, 220, 110) + 0.7 * Peak(frequency, 600, 250)
            + 0.5 * Peak(frequency, 1500, 500)))
    {
        Rise = 0.1, Fall = 0.16, Shake = 0.17, Air = 0.03, Glide = 0.03, Scoop = 0.2,
    };

    /// <summary>A steel string under a glass tube.</summary>
    public static Tone Slide { get; } = new(static (frequency, n) => Math.Pow(n, -1.2) * Below(frequency, 3000))
    {
        Rise = 0.006, Fall = 0.2, Fading = 0.8, Shake = 0.26, Scoop = 2, Glide = 0.07,
    };

    /// <summary>The same with a pedal that swallows the stroke.</summary>
    public static Tone Steel { get; } = new(static (frequency, n) => Math.Pow(n, -1.1) * Below(frequency, 3600))
    {
        Rise = 0.14, Fall = 0.25, Fading = 0.45, Shake = 0.18, Scoop = 1, Glide = 0.06, Together = [-1.5, 1.5],
    };

    /// <summary>Small glass bars under a soft hammer.</summary>
    public static Tone Chimes { get; } = new(Table(1, 0, 0.05, 0.22, 0, 0, 0, 0.05))
    {
        Rise = 0.003, Fall = 0.4, Fading = 3.5, Shake = 0,
    };

    /// <summary>
    /// The negative scoop starts each breath 1.2 half tones above the note, from where it falls.
    /// </summary>
    public static Tone Honk { get; } = new(static (frequency, n) => Peak(frequency, 700, 400) / Math.Sqrt(n))
    {
        Rise = 0.02, Fall = 0.05, Shake = 0, Scoop = -1.2, Glide = 0.05,
    };

    /// <summary>What may have the tune of a song.</summary>
    public static IReadOnlyDictionary<string, Tone> Voices { get; } = new Dictionary<string, Tone>
    {
        ["whistle"] = Whistle, ["flute"] = Flute, ["clarinet"] = Clarinet, ["horn"] = Horn, ["saxophone"] = Saxophone,
    };

    /// <summary>
    /// Overtones count from 1, so the first strength belongs to the tone itself; those beyond the
    /// list are silent.
    /// </summary>
    private static Func<double, int, double> Table(params double[] strengths) =>
        (_, n) => n <= strengths.Length ? strengths[n - 1] : 0;

    /// <summary>
    /// Close to 1 far below the border, a half at the border, and a ninth at twice the border.
    /// </summary>
    private static double Below(double frequency, double border) => 1 / (1 + Math.Pow(frequency / border, 3));

    /// <summary>
    /// 1 at the middle and a half at one width to either side, a fifth at two widths. It never
    /// reaches 0.
    /// </summary>
    private static double Peak(double frequency, double middle, double width) =>
        1 / (1 + Math.Pow((frequency - middle) / width, 2));
}
