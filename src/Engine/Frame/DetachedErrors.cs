using System.Runtime.ExceptionServices;

namespace Engine;

/// Errors that leave an asynchronous operation nobody waits for.
internal static class DetachedErrors
{
    private static bool _isLogged;

    /// From now on they are logged, and don't end the process.
    public static void Log()
    {
        if (_isLogged)
            return;
        _isLogged = true;
        TaskScheduler.UnobservedTaskException += static (_, unobserved) =>
        {
            unobserved.SetObserved();
            foreach (var error in unobserved.Exception.Flatten().InnerExceptions)
                if (error is not OperationCanceledException)
                    LogOutput.WriteException(error, "Detached operation");
        };
    }

    /// Also those that would end the process on a pool thread. A process can be told so once.
    public static void Survive() => ExceptionHandling.SetUnhandledExceptionHandler(static error =>
    {
        LogOutput.WriteException(error, "Detached operation");
        return true;
    });
}
