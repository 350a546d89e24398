namespace Engine;

/// <summary>PulseAudio's default output, written without SDL. On a busy computer SDL loses requests of the server, and
/// the sound stops for up to a second each time.</summary>
internal sealed class PulseOutput
{
    /// <summary>The number of stereo frames that are rendered at once.</summary>
    private const int BlockFrames = 512;

    private readonly ManualResetEventSlim _isPlaying = new();
    private readonly PulseStream _stream;
    private readonly RenderHandler _render;
    private readonly Action _onLost;
    private volatile bool _isClosed;

    private PulseOutput(PulseStream stream, RenderHandler render, Action onLost)
    {
        _stream = stream;
        _render = render;
        _onLost = onLost;
        new Thread(Run) { IsBackground = true, Name = "Sound output" }.Start();
    }

    /// <summary>Fills a block with stereo samples, on the output's own thread.</summary>
    public delegate void RenderHandler(Span<float> samples);

    /// <summary>Opens the output, which doesn't play yet. Returns null if there is none, or if PulseAudio isn't
    /// installed.</summary>
    /// <param name="bufferFrames">The number of stereo frames that the server buffers.</param>
    /// <param name="onLost">Called when the output or the server is gone.</param>
    public static PulseOutput? Open(string program, int bufferFrames, RenderHandler render, Action onLost) =>
        PulseStream.Open(program, PulseStream.Direction.Output, "Sound", bufferFrames, channels: 2) is { } stream
            ? new(stream, render, onLost) : null;

    public void Play() => _isPlaying.Set();

    /// <summary>Stops after the current block. Playing again takes no time, since the stream stays open.</summary>
    public void Pause() => _isPlaying.Reset();

    /// <summary>Closes the stream after the current block.</summary>
    public void Close()
    {
        _isClosed = true;
        _isPlaying.Set();
    }

    private void Run()
    {
        Span<float> block = stackalloc float[2 * BlockFrames];
        _isPlaying.Wait();
        while (!_isClosed)
        {
            _render(block);
            if (!_stream.Write(block))
                break;
            _isPlaying.Wait();
        }

        _stream.Dispose();
        if (!_isClosed)
            _onLost();
    }
}
