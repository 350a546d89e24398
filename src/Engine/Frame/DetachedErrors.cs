using System.Runtime.ExceptionServices;

namespace Engine;

/// <summary>Logs exceptions of asynchronous operations that no caller awaits.</summary>
internal static class DetachedErrors
{
    private static bool _isInstalled;

    /// <summary>Logs exceptions of tasks that were never awaited.</summary>
    public static void LogUnawaited()
    {
        if (_isInstalled)
            return;
        _isInstalled = true;
        TaskScheduler.UnobservedTaskException += static (_, unobserved) =>
        {
            unobserved.SetObserved();
            foreach (var error in unobserved.Exception.Flatten().InnerExceptions)
            {
                // Whoever waited for a request may be gone, as when the program ends.
                if (error is not (OperationCanceledException or HttpRequestException))
                    LogOutput.WriteException(error, "Detached operation");
            }
        };
    }

    /// <summary>Logs exceptions that would end the process, as those of pool threads do. Can be called only once in a
    /// process.</summary>
    public static void LogInsteadOfExit() => ExceptionHandling.SetUnhandledExceptionHandler(static error =>
    {
        LogOutput.WriteException(error, "Detached operation");
        return true;
    });
}
