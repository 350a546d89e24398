namespace Cairnel;

/// <summary>Passes the library's errors to the application, which logs them.</summary>
internal static class ErrorReporter
{
    public static Action<string>? Callback { get; set; }

    public static void Report(string text) => Callback?.Invoke(text);
}
