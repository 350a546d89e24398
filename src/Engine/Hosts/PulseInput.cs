namespace Engine;

/// <summary>PulseAudio's default microphone, read without SDL. SDL reads one fragment for each notification, even if
/// several have arrived; after a single hitch, all later sound would be late.</summary>
internal sealed class PulseInput
{
    private const int BlockFrames = 512;

    private readonly MonoDownmix _downmix = new();
    private readonly PulseStream _stream;
    private readonly SamplesHandler _onSamples;
    private readonly Action _onLost;
    private volatile bool _isClosed;

    private PulseInput(PulseStream stream, SamplesHandler onSamples, Action onLost)
    {
        _stream = stream;
        _onSamples = onSamples;
        _onLost = onLost;
        new Thread(Listen) { IsBackground = true, Name = "Microphone" }.Start();
    }

    /// <summary>Receives mono samples on the microphone's own thread.</summary>
    public delegate void SamplesHandler(ReadOnlySpan<float> samples);

    /// <summary>Opens the microphone. Returns null if there is none, or if PulseAudio isn't installed.</summary>
    /// <param name="onLost">Called when the microphone or the server is gone.</param>
    public static PulseInput? Open(string program, SamplesHandler onSamples, Action onLost) =>
        PulseStream.Open(program, PulseStream.Direction.Input, "Microphone", BlockFrames, channels: 2) is { } stream
            ? new(stream, onSamples, onLost) : null;

    /// <summary>Stops the calls at once. The stream itself closes after its next fragment.</summary>
    public void Close() => _isClosed = true;

    private void Listen()
    {
        Span<float> block = stackalloc float[2 * BlockFrames];
        while (!_isClosed && _stream.Read(block))
        {
            if (!_isClosed)
                _onSamples(_downmix.Mix(block));
        }

        _stream.Dispose();
        if (!_isClosed)
            _onLost();
    }
}
