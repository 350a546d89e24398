using System.Runtime.ExceptionServices;

namespace Engine;

/// <summary>Errors that leave an asynchronous operation nobody waits for.</summary>
internal static class DetachedErrors
{
    private static bool _isLogged;

    /// <summary>From now on they are logged, and don't end the process.</summary>
    public static void Log()
    {
        if (_isLogged)
            return;
        _isLogged = true;
        TaskScheduler.UnobservedTaskException += static (_, unobserved) =>
        {
            unobserved.SetObserved();
            foreach (var error in unobserved.Exception.Flatten().InnerExceptions)
            {
                if (error is not OperationCanceledException)
                    LogOutput.WriteException(error, "Detached operation");
            }
        };
    }

    /// <summary>Also those that would end the process on a pool thread. A process can be told so once.</summary>
    public static void LogInsteadOfExit() => ExceptionHandling.SetUnhandledExceptionHandler(static error =>
    {
        LogOutput.WriteException(error, "Detached operation");
        return true;
    });
}
