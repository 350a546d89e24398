namespace Engine;

/// <summary>PulseAudio's default microphone. SDL takes one piece of sound whenever the server has sent some, however
/// many there are, so that all later sound would wait behind what came unevenly.</summary>
internal sealed class PulseInput
{
    private const int BlockSamples = 512;

    private readonly PulseStream _stream;
    private readonly SamplesHandler _onSamples;
    private readonly Action _onLost;
    private volatile bool _isClosed;

    private PulseInput(PulseStream stream, SamplesHandler hear, Action lost)
    {
        _stream = stream;
        _onSamples = hear;
        _onLost = lost;
        new Thread(Listen) { IsBackground = true, Name = "Microphone" }.Start();
    }

    /// <summary>Takes the samples, on a thread of the microphone's.</summary>
    public delegate void SamplesHandler(ReadOnlySpan<float> samples);

    /// <summary>None if there is no microphone, or no such library.</summary>
    /// <param name="lost">The microphone is gone, or the server.</param>
    public static PulseInput? Open(string program, SamplesHandler hear, Action lost) =>
        PulseStream.Open(program, PulseStream.Direction.Input, "Microphone", BlockSamples) is { } stream
            ? new(stream, hear, lost) : null;

    /// <summary>Nothing is heard from now on. It closes with its next piece of sound.</summary>
    public void Close() => _isClosed = true;

    private void Listen()
    {
        Span<float> block = stackalloc float[BlockSamples];
        while (!_isClosed && _stream.Read(block))
        {
            if (!_isClosed)
                _onSamples(block);
        }

        _stream.Dispose();
        if (!_isClosed)
            _onLost();
    }
}
