namespace Tirro.Shell;

/// <summary>Creates random numbers that are the same all day.</summary>
internal static class DailyRandom
{
    /// <summary>An odd number whose multiples are far apart. The numbers of neighbouring seeds resemble each
    /// other.</summary>
    private const int SeedFactor = -1640531527;

    /// <param name="day">A number that is different each day.</param>
    public static Random Create(int day) => new(unchecked(day * SeedFactor));
}
