using System.Runtime.InteropServices;

namespace Engine;

/// <summary>Sound to or from PulseAudio's default device, by its own library.</summary>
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

    /// <summary>In seconds, until the last sample that was written is heard.</summary>
    public double Delay => pa_simple_get_latency(_stream, out _) is < ulong.MaxValue and var delay ? delay / 1e6 : 0;

    /// <summary>Of one channel. None if there is no device, or no such library.</summary>
    /// <param name="name">As the system's own list of streams shows it.</param>
    /// <param name="samples">Those of an input come in pieces of so many, and an output keeps so many in
    /// store.</param>
    public static PulseStream? Open(string program, Direction direction, string name, int samples)
    {
        SampleFormat format = new() { Kind = SampleFormat.Float, Rate = Mixer.Rate, Channels = 1 };
        var bytes = (uint)(samples * sizeof(float));
        Buffers buffers = new()
        {
            MaxLength = uint.MaxValue, TargetLength = bytes, Prebuffer = uint.MaxValue, MinRequest = uint.MaxValue, FragmentSize = bytes,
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

    /// <summary>Waits until there are so many. False if the device is gone, or the server.</summary>
    public bool Read(Span<float> samples)
    {
        fixed (float* data = samples)
            return pa_simple_read(_stream, data, samples.Length * sizeof(float), out _) >= 0;
    }

    /// <summary>Waits until there is room. False if the device is gone, or the server.</summary>
    public bool Write(ReadOnlySpan<float> samples)
    {
        fixed (float* data = samples)
            return pa_simple_write(_stream, data, samples.Length * sizeof(float), out _) >= 0;
    }

    public void Dispose() => pa_simple_free(_stream);

    [LibraryImport(Library, StringMarshalling = StringMarshalling.Utf8)]
    private static partial nint pa_simple_new(
        nint server, string program, Direction direction, nint device, string name, in SampleFormat format, nint places,
        in Buffers buffers, out int error);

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
        /// <summary>Of 32 bits, the lowest first.</summary>
        public const int Float = 5;

        public int Kind;
        public int Rate;
        public byte Channels;
    }

    /// <summary>In bytes; the largest number leaves it to the server.</summary>
    private struct Buffers
    {
        public uint MaxLength;
        public uint TargetLength;
        public uint Prebuffer;
        public uint MinRequest;
        public uint FragmentSize;
    }
}
