namespace Cairnel;

/// <summary>Converts the power of a sound to the energy that is reported. Strong playing has 100,000, a soft note some
/// thousands, and a quiet room far less than 1,000.</summary>
internal static class EnergyScale
{
    private const double StrongRms = 0.1;

    public static float FromPower(double power) =>
        (float)(100_000 * Math.Pow(power / (StrongRms * StrongRms), 2.0 / 3));
}
