namespace Cairnel;

/// <summary>Where the library hears. It opens no microphone: whoever has one listens to <see cref="WantedChanged"/> and
/// writes what it captures.</summary>
public static class SampleInput
{
    /// <summary>Samples a second, one channel.</summary>
    public const int Rate = 44100;

    /// <summary>Whether any instance is enabled, so that a microphone is needed.</summary>
    public static bool IsWanted => AnalysisThread.IsNeeded;

    /// <summary>Raised by the call that enables the first instance or disables the last.</summary>
    public static event Action<bool>? WantedChanged;

    /// <summary>Makes <see cref="Write"/> analyse what is written before it returns. For tests and hosts that step
    /// their own clock: the same samples then always give the same parameters at the same moment. It is chosen while no
    /// instance is enabled.</summary>
    public static bool IsSynchronous { get; set; }

    /// <summary>Hands in the next samples, from any one thread, in pieces of any length.</summary>
    public static void Write(ReadOnlySpan<float> samples) => AnalysisThread.Write(samples);

    internal static void RaiseWanted(bool wanted) => WantedChanged?.Invoke(wanted);
}
