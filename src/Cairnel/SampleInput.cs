namespace Cairnel;

/// <summary>The input of the library. The library opens no microphone itself: the host subscribes to <see
/// cref="WantedChanged"/>, and writes the samples while they are wanted.</summary>
public static class SampleInput
{
    /// <summary>The sample rate, with one channel.</summary>
    public const int Rate = 44100;

    /// <summary>Raised when the first instance is enabled or the last one disabled.</summary>
    public static event Action<bool>? WantedChanged;

    /// <summary>Whether <see cref="Write"/> analyses the samples before it returns, which makes results reproducible
    /// for tests and for hosts with their own clock. Change it only while no instance is enabled.</summary>
    public static bool IsSynchronous { get; set; }

    /// <summary>Writes the next samples, in parts of any length. All calls have to come from one thread.</summary>
    public static void Write(ReadOnlySpan<float> samples) => AnalysisThread.Write(samples);

    internal static void RaiseWanted(bool wanted) => WantedChanged?.Invoke(wanted);
}
