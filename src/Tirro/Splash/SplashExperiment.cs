using System.Security.Cryptography;
using System.Text;
using Orvo.Remoting.Analytics;

namespace Tirro.Experiments;

/// Puts every device into one of two groups, and always into the same.
public static class SplashExperiment
{
    public const string EXPERIMENT_NAME = "install_to_account";

    private static Variant? _cachedVariant;

    public enum Variant
    {
        Control,
        Treatment,
    }

    public static Variant GetVariant()
    {
        if (_cachedVariant is { } known)
            return known;
        var variant = VariantOf(Stage.Running.Host.Folders.DeviceId);
        _cachedVariant = variant;
        Analytics.Track("experiment_assigned", new()
        {
            ["experiment"] = EXPERIMENT_NAME, ["value"] = variant == Variant.Treatment ? "treatment" : "control",
        });
        return variant;
    }

    internal static Variant VariantOf(string deviceId) =>
        (Variant)(MD5.HashData(Encoding.UTF8.GetBytes(EXPERIMENT_NAME + deviceId))[0] & 1);

    internal static void Reset() => _cachedVariant = null;
}
