/*
 * Builds the combined analytics service and sends logged errors to analytics. InitAnalytics is the
 * default recipe for IAnalytics: it waits for the configuration and the user, requests the
 * registered services and hands their promises to the multiplexer. Initialize attaches OnLogLine
 * through InstallLogHook.
 */
using Orvo.Remoting.Analytics;

namespace Modules.Init;

public static partial class ServiceManager
{
    /// <summary>Combines all registered analytics services. Those that fail are left out.</summary>
    private static async Task<IAnalytics> InitAnalytics()
    {
        var resolver = ResolveFor<IAnalytics>();
        await resolver.Service<DeveloperConfiguration>();
        var user = await resolver.Service<IAuthenticatedUser>();
        // The services are requested together, not one after another. A failure becomes null here,
        // so the multiplexer gets no rejected promise.
        List<Promise<IAnalyticsService?>> services =
        [
            .. Current.InitFormulas.Keys.Where(DoesImplement<IAnalyticsService>).Select(type =>
                DependOnInternal(typeof(IAnalytics), type).Then(service => (IAnalyticsService?)service).Catch(error =>
                {
                    Log.Error(error.ToString());
                    return null;
                })),
        ];
        return await new AnalyticsBufferingMultiplexer().Begin(user, services);
    }

    private static void InstallLogHook()
    {
        // Removed first, so that a second Initialize doesn't report each error twice.
        LogOutput.LineWrittenOnMainThread -= OnLogLine;
        LogOutput.LineWrittenOnMainThread += OnLogLine;
    }

    /// <summary>Reports errors in the log. They are sent directly, since the analytics services themselves may have
    /// failed.</summary>
    private static void OnLogLine(LogLine line)
    {
        if (line.Level is not (LogLevel.Error or LogLevel.Assert or LogLevel.Exception))
            return;
        try
        {
            AnalyticsEvent.LogEventDirectly(
                "unhandled_exception",
                AnalyticsExtensions.CreateDictForStackTraceParams(line.Text, line.StackTrace, line.Level));
        }
        catch (Exception error)
        {
            // Has the level of a message, since an error would call this method again, possibly
            // without end.
            LogOutput.Write(LogLevel.Message, error.ToString());
        }
    }
}
