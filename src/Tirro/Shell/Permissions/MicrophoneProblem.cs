namespace Tirro.Shell;

/// <summary>Explains to the learner why the microphone hears nothing, and what helps.</summary>
public static class MicrophoneProblem
{
    /// <param name="state">The microphone's state.</param>
    /// <param name="alternative">What the learner can do without a microphone.</param>
    /// <returns>The explanation, or null if the device works.</returns>
    public static string? MessageFor(MicrophoneState state, string alternative) => state switch
    {
        MicrophoneState.Missing => $"No microphone found. Plug one in, or {alternative}.",
        MicrophoneState.Busy => $"The microphone is silent. {GetBusyAdvice("it")}, or {alternative}.",
        MicrophoneState.Muted => $"Your microphone gives no sound at all. {GetMutedAdvice("it")}, or {alternative}.",
        _ => null,
    };

    /// <summary>Returns what helps if a microphone can't be opened. On Windows programs share it, so the reason is
    /// usually that the user hasn't allowed it to any of them.</summary>
    /// <param name="microphone">How the sentence names the microphone.</param>
    public static string GetBusyAdvice(string microphone) => OperatingSystem.IsWindows()
        ? $"Allow {microphone} in Windows' privacy settings" : $"Close other programs that use {microphone}";

    /// <summary>Returns what helps if a microphone gives complete silence. macOS gives that to every program that the
    /// user hasn't allowed to listen.</summary>
    /// <param name="microphone">How the sentence names the microphone.</param>
    public static string GetMutedAdvice(string microphone) => OperatingSystem.IsMacOS()
        ? $"Allow {microphone} in macOS' privacy settings" : $"Switch {microphone} on";
}
