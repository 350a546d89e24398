using System.Buffers.Binary;
using System.Text;

namespace Engine;

/// Uncompressed samples of 8, 16, 24 or 32 bits.
internal sealed class WaveFile : SoundFile
{
    private const int Whole = 1;
    private const int Floating = 3;
    private const int Extended = 0xFFFE;

    private readonly Stream _stream;
    private readonly long _start;
    private readonly int _kind;
    private readonly int _bytes;
    private byte[] _buffer = [];

    public WaveFile(Stream stream)
    {
        _stream = stream;
        try
        {
            using BinaryReader reader = new(stream, Encoding.ASCII, leaveOpen: true);
            stream.Position = 12;
            var size = 0L;
            while (size == 0)
            {
                var name = reader.ReadUInt32();
                var length = reader.ReadUInt32();
                if (name == 0x20746D66) // "fmt "
                {
                    _kind = reader.ReadUInt16();
                    Channels = reader.ReadUInt16();
                    Rate = reader.ReadInt32();
                    reader.ReadInt32();
                    reader.ReadUInt16();
                    _bytes = reader.ReadUInt16() / 8;
                    if (_kind == Extended && length >= 26)
                    {
                        stream.Position += 8;
                        _kind = reader.ReadUInt16();
                        length -= 10;
                    }

                    stream.Position += length - 16;
                }
                else if (name == 0x61746164) // "data"
                {
                    _start = stream.Position;
                    size = Math.Min(length, stream.Length - _start);
                    if (size == 0)
                        break;
                }
                else
                {
                    stream.Position += length + (length & 1);
                }
            }

            var known = _kind == Whole && _bytes is >= 1 and <= 4 || _kind == Floating && _bytes == 4;
            if (!known || Channels is < 1 or > 8 || Rate is < 1 or > 768_000)
                throw new InvalidDataException("A WAV file of a kind that can't be read.");
            Frames = size / (Channels * _bytes);
        }
        catch (EndOfStreamException error)
        {
            stream.Dispose();
            throw new InvalidDataException("The sound is broken: it ends too early.", error);
        }
        catch
        {
            stream.Dispose();
            throw;
        }
    }

    public override int Channels { get; }

    public override int Rate { get; }

    public override long Frames { get; }

    public override int Read(Span<float> target)
    {
        var left = (_start + Frames * Channels * _bytes - _stream.Position) / _bytes;
        var count = (int)Math.Min(target.Length / Channels * Channels, left);
        if (_buffer.Length < count * _bytes)
            _buffer = new byte[count * _bytes];
        count = _stream.ReadAtLeast(_buffer.AsSpan(0, count * _bytes), count * _bytes, false) / _bytes;
        for (var i = 0; i < count; i++)
            target[i] = Sample(_buffer.AsSpan(i * _bytes));
        return count;
    }

    public override void Seek(long frame) =>
        _stream.Position = _start + Math.Clamp(frame, 0, Frames) * Channels * _bytes;

    public override void Dispose() => _stream.Dispose();

    private float Sample(ReadOnlySpan<byte> at) => (_kind, _bytes) switch
    {
        (Floating, _) => BinaryPrimitives.ReadSingleLittleEndian(at),
        (_, 1) => (at[0] - 128) / 128f,
        (_, 2) => BinaryPrimitives.ReadInt16LittleEndian(at) / 32768f,
        (_, 3) => (at[0] << 8 | at[1] << 16 | at[2] << 24) / 2147483648f,
        _ => BinaryPrimitives.ReadInt32LittleEndian(at) / 2147483648f,
    };
}
