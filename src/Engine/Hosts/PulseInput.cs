using System.Runtime.InteropServices;

namespace Engine;

/// <summary>PulseAudio's default microphone, by its own library. SDL takes one piece of sound whenever the server has
/// sent some, however many there are, so that all later sound would wait behind what came unevenly.</summary>
internal sealed unsafe partial class PulseInput
{
    private const string Library = "libpulse-simple.so.0";

    /// <summary>Of one channel.</summary>
    private const int BlockSamples = 512;

    private readonly nint _stream;
    private readonly Listener _hear;
    private readonly Action _lost;
    private volatile bool _isClosed;

    private PulseInput(nint stream, Listener hear, Action lost)
    {
        (_stream, _hear, _lost) = (stream, hear, lost);
        new Thread(Listen) { IsBackground = true, Name = "Microphone" }.Start();
    }

    /// <summary>Takes the samples, on a thread of the microphone's.</summary>
    public delegate void Listener(ReadOnlySpan<float> samples);

    /// <summary>None if there is no microphone, or no such library.</summary>
    /// <param name="lost">The microphone is gone, or the server.</param>
    public static PulseInput? Open(string program, Listener hear, Action lost)
    {
        SampleFormat format = new() { Kind = SampleFormat.Float, Rate = Microphone.Rate, Channels = 1 };
        Buffers buffers = new()
        {
            Most = uint.MaxValue, Target = uint.MaxValue, Before = uint.MaxValue, Least = uint.MaxValue,
            Piece = BlockSamples * sizeof(float),
        };
        try
        {
            var stream = pa_simple_new(0, program, 2, 0, "Microphone", format, 0, buffers, out _);
            return stream == 0 ? null : new(stream, hear, lost);
        }
        catch (DllNotFoundException)
        {
            return null;
        }
    }

    /// <summary>Nothing is heard from now on. It closes with its next piece of sound.</summary>
    public void Close() => _isClosed = true;

    private void Listen()
    {
        var block = stackalloc float[BlockSamples];
        while (!_isClosed)
            if (pa_simple_read(_stream, block, BlockSamples * sizeof(float), out _) < 0)
                break;
            else if (!_isClosed)
                _hear(new(block, BlockSamples));
        pa_simple_free(_stream);
        if (!_isClosed)
            _lost();
    }

    [LibraryImport(Library, StringMarshalling = StringMarshalling.Utf8)]
    private static partial nint pa_simple_new(
        nint server, string program, int direction, nint device, string name, in SampleFormat format, nint places,
        in Buffers buffers, out int error);

    [LibraryImport(Library)]
    private static partial int pa_simple_read(nint stream, void* data, nint bytes, out int error);

    [LibraryImport(Library)]
    private static partial void pa_simple_free(nint stream);

    private struct SampleFormat
    {
        /// <summary>Of 32 bits, the lowest first.</summary>
        public const int Float = 5;

        public int Kind;
        public int Rate;
        public byte Channels;
    }

    /// <summary>In bytes; the largest number leaves it to the server.</summary>
    private struct Buffers
    {
        public uint Most, Target, Before, Least, Piece;
    }
}
