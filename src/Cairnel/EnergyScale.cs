namespace Cairnel;

/// <summary>The scale on which energies are told. It grows a little faster than the amplitude but slower than power, so
/// that strong playing (100,000) and a soft note (some thousands) fit on it and a quiet room stays far below
/// 1,000.</summary>
internal static class EnergyScale
{
    private const double StrongRms = 0.1;

    public static float FromPower(double power) =>
        (float)(100_000 * Math.Pow(power / (StrongRms * StrongRms), 2.0 / 3));
}
