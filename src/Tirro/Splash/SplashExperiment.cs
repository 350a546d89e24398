using System.Security.Cryptography;
using System.Text;
using Orvo.Remoting.Analytics;

namespace Tirro.Splash;

/// <summary>An experiment with another splash screen and another onboarding. Each device stays in one of its two
/// groups.</summary>
public static class SplashExperiment
{
    public const string EXPERIMENT_NAME = "install_to_account";

    /// <summary>The groups of the experiment.</summary>
    public enum Variant
    {
        Control,
        Treatment,
    }

    /// <summary>Returns the device's group. The first call in each run of the program reports it to
    /// analytics.</summary>
    public static Variant GetVariant()
    {
        if (Stage.GetState<State>().Variant is { } savedVariant)
            return savedVariant;
        var variant = GetVariantFor(Stage.Running.Host.Folders.DeviceId);
        Stage.GetState<State>().Variant = variant;
        Analytics.Track("experiment_assigned", new()
        {
            ["experiment"] = EXPERIMENT_NAME, ["value"] = variant == Variant.Treatment ? "treatment" : "control",
        });
        return variant;
    }

    internal static Variant GetVariantFor(string deviceId) =>
        (Variant)(MD5.HashData(Encoding.UTF8.GetBytes(EXPERIMENT_NAME + deviceId))[0] & 1);

    private sealed class State
    {
        public Variant? Variant { get; set; }
    }
}
