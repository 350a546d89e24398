using Orvo.Core.Container;
using Orvo.Remoting.Analytics;

namespace Orvo.Remoting;

/// <summary>Reports that the network was reached or lost, or how a check ended. The duration is in seconds.</summary>
public sealed class ConnectivityEvent : ITypedEvent
{
    public string? Id;
    public string? Status;
    public string? Info;
    public string? Result;
    public string? Error;
    public float Duration;
}

/// <summary>Checks again and again whether the network can be reached. Asks several testers one after another,
/// beginning with the one that has succeeded last.</summary>
public sealed class Connectivity
{
    private const double FirstWaitSeconds = 0.2;
    private const double MaxWaitSeconds = 8;
    private const string Ok = "ok";

    private readonly string _id;
    private readonly RotatableList<Tester> _testers = [];
    private readonly int _intervalSeconds;
    private readonly Clock _clock = Stage.Running.Clock;
    private readonly CancellationTokenSource _stopping = new();
    private volatile bool _isConnectionAvailable;
    // When the network was lost: by the real clock for the log, and by the frame clock for analytics.
    private double _offlineRealTime;
    private double _offlineScaledTime;
    private int _requestErrorCount;

    /// <summary>Starts the checks.</summary>
    /// <param name="id">The name of this object in the log and in analytics.</param>
    /// <param name="testers">The ways to reach the network, of which one must succeed.</param>
    /// <param name="interval">The pause after a successful check, in seconds.</param>
    public Connectivity(string id, IEnumerable<Tester> testers, int interval)
    {
        _id = id;
        _testers.AddRange(testers);
        _intervalSeconds = interval;
        Task.Run(Run).LogErrors();
    }

    /// <summary>A check, which returns "ok" or the reason for its failure, and its name in the log.</summary>
    public readonly record struct Tester(Func<Task<string>> AsyncCode, string Info);

    public Action<bool>? OnConnectivityChanged { get; set; }

    /// <summary>Called whenever the network becomes reachable, also for the first time.</summary>
    public Action? OnReady { get; set; }

    public bool IsConnectionAvailable
    {
        get => _isConnectionAvailable;
        private set
        {
            if (_isConnectionAvailable == value)
                return;
            ReportStatus(value);
            _isConnectionAvailable = value;
            if (value)
            {
                WriteToLog(
                    LogLevel.Message,
                    $"[{_id}] Connection became available after {1000 * (_clock.RealTime - _offlineRealTime):0}ms)\n");
            }
            else
            {
                _offlineRealTime = _clock.RealTime;
                WriteToLog(LogLevel.Warning, $"[{_id}] Connection became unavailable - \n");
            }

            try
            {
                OnConnectivityChanged.InvokeAll(value);
            }
            finally
            {
                // The app's start waits for this, even if a listener throws.
                if (value)
                    OnReady?.Invoke();
            }
        }
    }

    /// <summary>Stops after the current check.</summary>
    public void Stop() => _stopping.Cancel();

    private static void WriteToLog(LogLevel level, string text) => LogOutput.Write(level, text);

    private async Task Run()
    {
        MainThread.Post(() =>
        {
            WriteToLog(LogLevel.Message, $"[{_id}] Started CheckerThread, time: {_clock.Time}\n");
            Report(new() { Id = _id, Status = "Thread started" });
        });
        _offlineRealTime = _clock.RealTime;
        try
        {
            while (true)
                await RunSeries();
        }
        catch (OperationCanceledException)
        {
            WriteToLog(LogLevel.Message, _id + " stopped listening");
        }
    }

    /// <summary>Repeats the checks with increasing pauses until one succeeds.</summary>
    private async Task RunSeries()
    {
        for (Backoff backoff = new(FirstWaitSeconds, MaxWaitSeconds); !await RunPass();)
        {
            var pause = backoff.NextPause();
            WriteToLog(LogLevel.Message, $"[{_id}] Waiting for {pause.TotalSeconds}s");
            await Wait(pause);
        }

        WriteToLog(LogLevel.Message, $"{_id} sleeping for {_intervalSeconds}s");
        await Wait(TimeSpan.FromSeconds(_intervalSeconds));
    }

    /// <summary>Asks each tester once, until one succeeds. Returns false if none does.</summary>
    private async Task<bool> RunPass()
    {
        var success = false;
        for (var i = 0; i < _testers.Count && !success; i++)
            success = await RunTester(_testers.Head);
        _stopping.Token.ThrowIfCancellationRequested();
        if (success && !_isConnectionAvailable)
        {
            _requestErrorCount = 0;
            Report(new() { Id = _id, Info = _testers.Head.Info, Result = "success" });
        }

        MainThread.Post(() => IsConnectionAvailable = success);
        return success;
    }

    private async Task<bool> RunTester(Tester tester)
    {
        Exception failure;
        try
        {
            var result = await tester.AsyncCode();
            if (result == Ok)
                return true;
            failure = new InvalidDataException(result);
        }
        catch (Exception error)
        {
            failure = error;
        }

        // Only the first failures are reported, one for each tester.
        if (++_requestErrorCount <= _testers.Count)
            Report(new() { Id = _id, Info = tester.Info, Result = failure.Message, Error = failure.ToString() });
        _testers.RotateRight();
        WriteToLog(LogLevel.Message, $"[{_id}] Connection to {tester.Info} failed: {failure.Message}");
        return false;
    }

    private Task Wait(TimeSpan pause) => Task.Delay(pause, _clock.Provider, _stopping.Token);

    private void ReportStatus(bool isConnected)
    {
        if (!isConnected)
            _offlineScaledTime = _clock.Time;
        Report(new()
        {
            Status = isConnected ? "connected" : "no_connection",
            Duration = (float)(_clock.Time - _offlineScaledTime),
        });
    }

    private static void Report(ConnectivityEvent connectivityEvent) =>
        AnalyticsEvent.LogEventDirectly(connectivityEvent);
}
