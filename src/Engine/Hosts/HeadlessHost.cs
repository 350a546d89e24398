using System.Globalization;
using System.Runtime.CompilerServices;

namespace Engine;

/// <summary>Runs scenes without a window, for tests, which step the clock, move the pointer and look at the
/// picture.</summary>
public sealed partial class HeadlessHost : IHost, IDisposable
{
    public static readonly TimeSpan FrameTime = TimeSpan.FromSeconds(1) / 60;

    /// <summary>How long a frame waits for other threads that have posted nothing.</summary>
    private static readonly TimeSpan ThreadPause = TimeSpan.FromMilliseconds(1);

    private const int MaxFrames = 60 * 40;

    /// <summary>The frames of more than a minute, for code that looks at the time once a minute.</summary>
    private const int MaxQuickFrames = 60 * 70;

    private const int MaxReportedLines = 30;

    /// <summary>How long to wait for other threads.</summary>
    private const double MaxWaitSeconds = 30;

    private readonly CultureInfo _culture = CultureInfo.CurrentCulture;
    private readonly LogRecorder _log = new();
    private Folders? _folders;
    private bool _hasTimedOut;
    private TemporaryFolder? _temporaryFolder;

    public HeadlessHost(int width = 412, int height = 892, float density = 1, ProgramInfo? program = null)
    {
        Program = program ?? new("Headless", "example.headless");
        Time = new ManualTimeProvider(new DateTimeOffset(2030, 5, 15, 10, 0, 0, TimeSpan.Zero));
        Surface surface = new(width, height, density);
        Device = DeviceInfo.Of(surface, Program.UsesTabletLayout) with
        {
            Name = "Test",
            Model = "Test",
            System = "Test (1)",
        };
        Stage = new Stage(surface, this, Time);
        Stage.Random.Seed(1);
        Stage.Mixer.WaitsForDecoders = true;
    }

    public ManualTimeProvider Time { get; }

    /// <summary>Whether other threads have work that frames should wait for.</summary>
    public Func<bool> HasPendingWork { get; set; } = static () => false;

    /// <summary>How long a frame waits for a result of other threads. If none has come in this time, the test is
    /// probably holding their work back, so the next frames wait only for a moment until one comes.</summary>
    public TimeSpan Timeout { get; init; } = ThreadPause;

    public Stage Stage { get; }

    /// <summary>Raised after each frame, whichever method has run it.</summary>
    public event Action? FrameEnded;

    /// <summary>Every line that was logged since the start, from any thread.</summary>
    public IReadOnlyList<LogLine> Log => _log.Lines;

    /// <summary>Returns the exceptions that were logged since the previous call. A test fails if exceptions are left at
    /// its end.</summary>
    public IReadOnlyList<LogLine> DrainExceptions() => _log.DrainExceptions();

    /// <summary>Runs frames of 1/60 s. Only the last three are drawn, since what moves is drawn sharp only once it
    /// rests. While the application is paused, time passes without frames.</summary>
    public void Step(int frames = 1)
    {
        for (var i = 0; i < frames; i++)
            Step(isDrawn: i >= frames - 3);
    }

    public void StepWithoutDrawing() => Step(isDrawn: false);

    /// <summary>Runs frames of 1/60 s until the condition holds, and gives other threads time between them. If those
    /// are slow, it takes more frames than given. Few of the frames are drawn.</summary>
    public void StepUntil(Func<bool> condition, int frames = MaxFrames,
        [CallerArgumentExpression(nameof(condition))] string expected = "")
    {
        var begin = TimeProvider.System.GetTimestamp();
        for (var i = 0; !condition(); i++)
        {
            if (i >= frames && TimeProvider.System.GetElapsedTime(begin).TotalSeconds > MaxWaitSeconds)
                throw new TimeoutException($"Still waiting after {frames} frames for {expected}.{FormatLastLog()}");
            Step(isDrawn: i % 60 == 59);
            Stage.WaitForPosted(ThreadPause);
        }
    }

    /// <summary>Runs frames until the condition holds, where as a rule only time has to pass. Other threads get time
    /// only if it takes long.</summary>
    public void StepQuicklyUntil(
        Func<bool> condition, [CallerArgumentExpression(nameof(condition))] string expected = "")
    {
        for (var i = 0; i < MaxQuickFrames && !condition(); i++)
            Step(isDrawn: i % 60 == 59);
        StepUntil(condition, expected: expected);
    }

    /// <summary>Runs frames that take no time, until other threads have made the condition true.</summary>
    public void WaitUntil(Func<bool> condition, double realSeconds = MaxWaitSeconds) =>
        WaitUntil(condition, static () => Thread.Sleep(1), realSeconds);

    /// <summary>Runs frames that take no time until the task has ended, and throws its exception if it has
    /// failed.</summary>
    public void Wait(Task task)
    {
        WaitUntil(() => task.IsCompleted, () => Task.WaitAny([task], 1), MaxWaitSeconds);
        task.GetAwaiter().GetResult();
    }

    public T Wait<T>(Task<T> task)
    {
        Wait((Task)task);
        return task.Result;
    }

    /// <summary>Sets language and number formats until the host is disposed.</summary>
    public void UseCulture(string name) =>
        CultureInfo.CurrentCulture = CultureInfo.CurrentUICulture = CultureInfo.GetCultureInfo(name);

    /// <summary>Draws the current state, also after frames that were not drawn.</summary>
    public Surface Capture()
    {
        Stage.Renderer.Draw();
        return Stage.Surface;
    }

    /// <summary>Returns the current picture as a PNG file.</summary>
    public byte[] ToPng() => Capture().ToPng();

    public void Dispose()
    {
        Stage.Dispose();
        _log.Dispose();
        CultureInfo.CurrentCulture = CultureInfo.CurrentUICulture = _culture;
        _temporaryFolder?.Dispose();
    }

    private void WaitUntil(Func<bool> condition, Action pause, double realSeconds)
    {
        var end = TimeProvider.System.GetTimestamp() + (long)(realSeconds * TimeProvider.System.TimestampFrequency);
        while (true)
        {
            if (!Stage.IsPaused)
                Frame(isDrawn: false);
            if (condition())
                return;
            if (TimeProvider.System.GetTimestamp() > end)
                throw new TimeoutException($"Still waiting after {realSeconds} s.{FormatLastLog()}");
            pause();
        }
    }

    /// <summary>The last lines of the log, which often tell why a test has waited in vain.</summary>
    private string FormatLastLog() =>
        string.Concat(Log.TakeLast(MaxReportedLines).Select(static line => $"{Environment.NewLine}  log: {line.Text}"));

    private void Step(bool isDrawn)
    {
        Time.Advance(FrameTime);
        if (Stage.IsPaused)
            return;
        if (HasPendingWork())
            _hasTimedOut = !Stage.WaitForPosted(_hasTimedOut ? ThreadPause : Timeout);
        AdvanceSound();
        Frame(isDrawn);
    }

    private void Frame(bool isDrawn)
    {
        Stage.Renderer.IsSuspended = !isDrawn;
        Stage.RunFrame();
        Stage.Renderer.IsSuspended = false;
        FrameEnded?.Invoke();
    }

    /// <summary>Posts a change as a real host does, and runs the frame that applies it.</summary>
    internal void PostAndStep(Action<Stage> change)
    {
        Stage.Events.Post(change);
        Time.Advance(FrameTime);
        Frame(isDrawn: true);
    }
}
