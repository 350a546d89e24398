using System.Buffers.Binary;
using NVorbis;
using NVorbis.Contracts;

namespace Engine;

/// <summary>Provides the packets of an Ogg file in memory to the decoder, and seeks by their first frames. It replaces
/// the decoder's own reader, which seeks inexactly, and fails near the end.</summary>
internal sealed class OggPackets : NVorbis.Contracts.IPacketProvider
{
    private const int HeaderLength = 27;
    private const int HeaderPackets = 3;

    private static readonly uint[] Checks = [.. Enumerable.Range(0, 256).Select(CheckOf)];

    private readonly byte[] _data;
    private readonly List<int> _ends = [];

    /// <summary>The first frame of each packet, and the end of the last. The first packet has no sound.</summary>
    private long[] _starts = [];
    private long _lastFrame;
    private int _next;

    /// <summary>Reads the file. The contents of its pages are joined in the same array.</summary>
    public OggPackets(byte[] file)
    {
        _data = file;
        var filled = 0;
        for (var at = 0; at < file.Length;)
            at += TakePage(file.AsSpan(at), ref filled);
        if (_ends.Count <= HeaderPackets)
            throw new InvalidDataException("No sound is inside.");
    }

    public bool CanSeek => true;

    public int StreamSerial { get; private set; }

    public IPacket? PeekNextPacket() => _next < _ends.Count ? PacketAt(_next) : null;

    public IPacket? GetNextPacket() => _next < _ends.Count ? PacketAt(_next++) : null;

    public long GetGranuleCount() => _starts.Length == 0 ? _lastFrame : Math.Min(_starts[^1], _lastFrame);

    /// <summary>Seeks to this number of packets before the one with the frame. Returns the first frame of that
    /// packet.</summary>
    public long SeekTo(long frame, int before, GetPacketGranuleCount count)
    {
        if (_starts.Length == 0)
            _starts = FindStarts(count);
        if (frame == 0)
        {
            _next = HeaderPackets;
            return 0;
        }

        var found = Array.BinarySearch(_starts, frame);
        var packet = found < 0 ? ~found - 1 : found;
        // Some packets have no sound. The last one that begins here has some.
        while (packet + 1 < _starts.Length && _starts[packet + 1] == frame)
            packet++;
        packet = Math.Clamp(packet, before, _starts.Length - 2);
        _next = HeaderPackets + packet - before;
        return _starts[packet];
    }

    private long[] FindStarts(GetPacketGranuleCount count)
    {
        var starts = new long[_ends.Count - HeaderPackets + 1];
        for (var i = 1; i < starts.Length - 1; i++)
            starts[i + 1] = starts[i] + count(PacketAt(HeaderPackets + i));
        return starts;
    }

    private Packet PacketAt(int index) => new(_data, index == 0 ? 0 : _ends[index - 1], _ends[index]);

    /// <summary>Appends the content of a page to that of the earlier ones. Returns the length of the page.</summary>
    private int TakePage(Span<byte> page, ref int filled)
    {
        if (page.Length < HeaderLength || !page.StartsWith("OggS"u8) || page.Length < HeaderLength + page[26])
            throw new InvalidDataException("A page is missing.");
        var sizes = page.Slice(HeaderLength, page[26]);
        var start = HeaderLength + sizes.Length;
        var length = start;
        foreach (var size in sizes)
            length += size;
        if (page.Length < length || !IsWhole(page[..length]))
            throw new InvalidDataException("A page is damaged.");
        var serial = BinaryPrimitives.ReadInt32LittleEndian(page[14..]);
        if (_ends.Count == 0 && filled == 0)
            StreamSerial = serial;
        if (serial != StreamSerial)
            return length;
        var frame = BinaryPrimitives.ReadInt64LittleEndian(page[6..]);
        if (frame >= 0)
            _lastFrame = frame;
        var end = filled;
        foreach (var size in sizes)
        {
            end += size;
            if (size < 255)
                _ends.Add(end);
        }

        page[start..length].CopyTo(_data.AsSpan(filled));
        filled = end;
        return length;
    }

    private static bool IsWhole(Span<byte> page)
    {
        var field = page.Slice(22, 4);
        var expected = BinaryPrimitives.ReadUInt32LittleEndian(field);
        field.Clear();
        var check = 0u;
        foreach (var one in page)
            check = check << 8 ^ Checks[check >> 24 ^ one];
        return check == expected;
    }

    private static uint CheckOf(int value)
    {
        var check = (uint)value << 24;
        for (var i = 0; i < 8; i++)
            check = check << 1 ^ (check >> 31) * 0x04C11DB7;
        return check;
    }

    private sealed class Packet(byte[] data, int start, int end) : DataPacket
    {
        private int _read;

        protected override int TotalBits => 8 * (end - start);

        public override void Reset()
        {
            base.Reset();
            _read = 0;
        }

        protected override int ReadNextByte() => start + _read < end ? data[start + _read++] : -1;
    }
}
