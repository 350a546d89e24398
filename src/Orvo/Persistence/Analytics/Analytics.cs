using Modules.Init;

namespace Orvo.Remoting.Analytics;

/// <summary>Sends events to the analytics services. Calls that are made before the services exist are kept, and sent
/// later in the same order.</summary>
public static class Analytics
{
    /// <summary>Reports how long something has taken since this object was created.</summary>
    public interface IPerformance
    {
        /// <summary>Reports the duration by the frame clock, which follows the time scale.</summary>
        void Time(Dictionary<string, object?>? parameters = null);

        /// <summary>Reports the duration by the real clock.</summary>
        void Realtime(Dictionary<string, object?>? parameters = null);
    }

    /// <summary>The receiver of all events. Resolves as soon as the service container provides it.</summary>
    public static Promise<IAnalytics> Target =>
        Stage.GetState<State>().Target ??= ServiceManager.DependOn<IAnalytics>(typeof(Analytics));

    public static void Track(string name) => Track(name, []);

    public static void Track(string name, string key, object? value) => Track(name, new() { [key] = value });

    public static void Track(string name, Dictionary<string, object?> parameters) =>
        Target.Then(target => target.Track(name, parameters));

    public static void Track(ITypedEvent data) => Target.Then(target => AnalyticsEvent.Send(target, data));

    public static void View(string name) => Target.Then(target => target.View(name));

    public static void Subview(string name) => Target.Then(target => target.Subview(name));

    public static void SetSuperParameter(string name, object? value) =>
        Target.Then(target => target.SetSuperParameter(name, value));

    public static void SetProperty(string name, object? value) =>
        Target.Then(target => target.SetProperty(name, value));

    /// <summary>Starts to measure how long an action takes.</summary>
    public static IPerformance Performance(string action) => new PerformanceTracker(action);

    /// <summary>Replaces the analytics service that the service container provides.</summary>
    internal static void SetTarget(IAnalytics target) =>
        Stage.GetState<State>().Target = Promise<IAnalytics>.Resolved(target);

    private sealed class State
    {
        public Promise<IAnalytics>? Target { get; set; }
    }

    private sealed class PerformanceTracker : IPerformance
    {
        private readonly string _action;
        private readonly double _startTime;
        private readonly double _startRealtime;
        private readonly Exception? _clockError;

        public PerformanceTracker(string action)
        {
            _action = action;
            try
            {
                (_startTime, _startRealtime) = ReadClocks();
            }
            catch (Exception error)
            {
                _clockError = error;
                Log.Error($"Performance analytics for '{action}' failed: {error}");
            }
        }

        public void Time(Dictionary<string, object?>? parameters) =>
            Report(parameters, () => ReadClocks().Time - _startTime);

        public void Realtime(Dictionary<string, object?>? parameters) =>
            Report(parameters, () => ReadClocks().Realtime - _startRealtime);

        private static (double Time, double Realtime) ReadClocks()
        {
            var clock = Stage.Running.Clock;
            return MainThread.IsCurrent
                ? (clock.Time, clock.RealTime)
                : throw new InvalidOperationException("The clocks answer on the main thread only.");
        }

        private void Report(Dictionary<string, object?>? parameters, Func<double> duration)
        {
            if (_clockError is not null)
                return;
            try
            {
                var seconds = (float)duration();
                Dictionary<string, object?> eventParameters = parameters ?? [];
                Target.Then(
                    target => target.Track(
                        "performance", new(eventParameters) { { "action", _action }, { "duration", seconds } }));
            }
            catch (Exception error)
            {
                Log.Error($"Performance analytics failed: {error}");
            }
        }
    }
}
