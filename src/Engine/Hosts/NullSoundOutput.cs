using System.Diagnostics;

namespace Engine;

/// <summary>Stands in for a missing sound device: takes blocks from the mixer in real time, so that a song continues in
/// silence.</summary>
internal sealed class NullSoundOutput : IDisposable
{
    /// <summary>The stereo frames of a <see cref="Period"/>.</summary>
    private const int BlockFrames = 441;

    /// <summary>How many late blocks are rendered at most. If more are due, the machine was asleep.</summary>
    private const int MaxLateBlocks = 20;

    private static readonly TimeSpan Period = TimeSpan.FromMilliseconds(10);

    private readonly float[] _block = new float[2 * BlockFrames];
    private readonly Stopwatch _watch = Stopwatch.StartNew();
    private readonly Mixer _mixer;
    private readonly Timer _timer;
    private long _renderedBlocks;
    private bool _isOver;

    public NullSoundOutput(Mixer mixer)
    {
        _mixer = mixer;
        _timer = new(_ => RenderDueBlocks(), null, Period, Period);
    }

    public void Dispose()
    {
        _timer.Dispose();
        lock (_block)
            _isOver = true;
    }

    private void RenderDueBlocks()
    {
        lock (_block)
        {
            var due = (long)(_watch.Elapsed.TotalSeconds * Mixer.Rate / BlockFrames);
            _renderedBlocks = Math.Max(_renderedBlocks, due - MaxLateBlocks);
            for (; _renderedBlocks < due && !_isOver; _renderedBlocks++)
                _mixer.Render(_block);
        }
    }
}
