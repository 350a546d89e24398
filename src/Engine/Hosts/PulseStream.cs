using System.Runtime.InteropServices;

namespace Engine;

/// <summary>A stream of samples to or from PulseAudio's default device.</summary>
internal sealed unsafe partial class PulseStream : IDisposable
{
    private const string Library = "libpulse-simple.so.0";

    private readonly nint _stream;

    private PulseStream(nint stream) => _stream = stream;

    public enum Direction
    {
        Output = 1,
        Input = 2,
    }

    /// <summary>The seconds until the latest written sample is heard.</summary>
    public double Delay => pa_simple_get_latency(_stream, out _) is < ulong.MaxValue and var delay ? delay / 1e6 : 0;

    /// <summary>Opens a stream. Returns null if there is no device, or if PulseAudio isn't installed.</summary>
    /// <param name="name">Shown in the system's list of streams.</param>
    /// <param name="frames">Size of an input's fragments, or of an output's buffer.</param>
    public static PulseStream? Open(string program, Direction direction, string name, int frames, byte channels = 1)
    {
        SampleFormat format = new() { Kind = SampleFormat.Float, Rate = Mixer.Rate, Channels = channels };
        var bytes = (uint)(frames * channels * sizeof(float));
        Buffers buffers = new()
        {
            MaxLength = uint.MaxValue, TargetLength = bytes, Prebuffer = uint.MaxValue, MinRequest = uint.MaxValue,
            FragmentSize = bytes,
        };
        try
        {
            var stream = pa_simple_new(0, program, direction, 0, name, format, 0, buffers, out _);
            return stream == 0 ? null : new(stream);
        }
        catch (DllNotFoundException)
        {
            return null;
        }
    }

    /// <summary>Waits until the span is filled. Returns false if the device or the server is gone.</summary>
    public bool Read(Span<float> samples)
    {
        fixed (float* data = samples)
            return pa_simple_read(_stream, data, samples.Length * sizeof(float), out _) >= 0;
    }

    /// <summary>Writes all samples, and waits until they fit into the buffer. Returns false if the device or the server
    /// is gone.</summary>
    public bool Write(ReadOnlySpan<float> samples)
    {
        fixed (float* data = samples)
            return pa_simple_write(_stream, data, samples.Length * sizeof(float), out _) >= 0;
    }

    public void Dispose() => pa_simple_free(_stream);

    [LibraryImport(Library, StringMarshalling = StringMarshalling.Utf8)]
    private static partial nint pa_simple_new(
        nint server, string program, Direction direction, nint device, string name, in SampleFormat format,
        nint channelMap, in Buffers buffers, out int error);

    [LibraryImport(Library)]
    private static partial int pa_simple_read(nint stream, void* data, nint bytes, out int error);

    [LibraryImport(Library)]
    private static partial int pa_simple_write(nint stream, void* data, nint bytes, out int error);

    [LibraryImport(Library)]
    private static partial ulong pa_simple_get_latency(nint stream, out int error);

    [LibraryImport(Library)]
    private static partial void pa_simple_free(nint stream);

    private struct SampleFormat
    {
        /// <summary>Floats of 32 bits, little-endian.</summary>
        public const int Float = 5;

        public int Kind;
        public int Rate;
        public byte Channels;
    }

    /// <summary>Buffer sizes in bytes. The largest number leaves a size to the server.</summary>
    private struct Buffers
    {
        public uint MaxLength;
        public uint TargetLength;
        public uint Prebuffer;
        public uint MinRequest;
        public uint FragmentSize;
    }
}
