namespace Orvo.Usage;

/// <summary>Measures the frame rate while it is enabled, in frames per second.</summary>
public sealed class FpsTracker : BasicBehaviour
{
    private const int FullFps = 60;

    private double _nextSecondTime;
    private double _frameCount;

    /// <summary>The number of seconds in the average.</summary>
    private int _secondCount;

    public bool EnableOnStart { get; set; }

    public double LastFps { get; private set; }
    public double MinFps { get; private set; }
    public double MaxFps { get; private set; }
    public double AverageFps { get; private set; }

    private static double Now => Stage.Running.Clock.RealTime;

    protected override void StartStep() => Enabled = EnableOnStart;

    protected override void EnableStep()
    {
        _secondCount = 0;
        _frameCount = 0;
        MinFps = MaxFps = AverageFps = 0;
        _nextSecondTime = Now + 1;
    }

    protected override void UpdateStep()
    {
        var clock = Stage.Running.Clock;
        var now = Now;
        if (now < _nextSecondTime)
        {
            // The frame loop sleeps while nothing moves. The frames that it has skipped count as drawn in time.
            _frameCount += clock.IsAfterSleep ? clock.UnscaledDelta * FullFps : 1;
            return;
        }

        // Of the sleep, only the part within this second counts. The current frame belongs to the next second.
        if (clock.IsAfterSleep)
            _frameCount += (_nextSecondTime - now + clock.UnscaledDelta) * FullFps - 1;
        _frameCount = Math.Round(_frameCount);
        _nextSecondTime = now + 1;
        LastFps = _frameCount;
        AverageFps = (AverageFps * _secondCount + _frameCount) / (_secondCount + 1);
        MinFps = _secondCount == 0 ? _frameCount : Math.Min(MinFps, _frameCount);
        MaxFps = _secondCount == 0 ? _frameCount : Math.Max(MaxFps, _frameCount);
        _secondCount++;
        _frameCount = 1;
    }
}
