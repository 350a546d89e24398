/*
 * Passes error text to the current callback, and drops it while that is null.
 */
namespace Cairnel;

internal static class Errors
{
    public static Action<string>? Callback { get; set; }

    public static void Report(string text) => Callback?.Invoke(text);
}
