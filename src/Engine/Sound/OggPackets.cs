using System.Buffers.Binary;
using NVorbis;
using NVorbis.Contracts;

namespace Engine;

/// <summary>Provides the packets of an Ogg file in memory to the decoder, and seeks by their first frames. It replaces
/// the decoder's own reader, which seeks inexactly, and fails near the end.</summary>
internal sealed class OggPackets : NVorbis.Contracts.IPacketProvider
{
    private const int HeaderLength = 27;
    private const int HeaderPacketCount = 3;

    private static readonly uint[] CrcTable = [.. Enumerable.Range(0, 256).Select(CreateCrcEntry)];

    private readonly byte[] _data;
    private readonly List<int> _packetEnds = [];

    /// <summary>The first frame of each packet, and the end of the last. The first packet has no sound.</summary>
    private long[] _startFrames = [];
    private long _lastFrame;
    private int _nextPacket;

    /// <summary>Reads the file. The contents of its pages are joined in the same array.</summary>
    public OggPackets(byte[] file)
    {
        _data = file;
        var filled = 0;
        for (var offset = 0; offset < file.Length;)
            offset += ReadPage(file.AsSpan(offset), ref filled);
        if (_packetEnds.Count <= HeaderPacketCount)
            throw new InvalidDataException($"The Ogg file has only {_packetEnds.Count} packets, and so no sound.");
    }

    public bool CanSeek => true;

    public int StreamSerial { get; private set; }

    public IPacket? PeekNextPacket() => _nextPacket < _packetEnds.Count ? PacketAt(_nextPacket) : null;

    public IPacket? GetNextPacket() => _nextPacket < _packetEnds.Count ? PacketAt(_nextPacket++) : null;

    public long GetGranuleCount() => _startFrames.Length == 0 ? _lastFrame : Math.Min(_startFrames[^1], _lastFrame);

    /// <summary>Seeks to this number of packets before the one with the frame. Returns the first frame of that
    /// packet.</summary>
    public long SeekTo(long frame, int before, GetPacketGranuleCount count)
    {
        if (_startFrames.Length == 0)
            _startFrames = FindStartFrames(count);
        if (frame == 0)
        {
            _nextPacket = HeaderPacketCount;
            return 0;
        }

        var found = Array.BinarySearch(_startFrames, frame);
        // Inside a packet, the search returns the complement of the next packet's index.
        var packet = found < 0 ? ~found - 1 : found;
        // Some packets have no sound. The last one that begins here has some.
        while (packet + 1 < _startFrames.Length && _startFrames[packet + 1] == frame)
            packet++;
        packet = Math.Clamp(packet, before, _startFrames.Length - 2);
        _nextPacket = HeaderPacketCount + packet - before;
        return _startFrames[packet];
    }

    private long[] FindStartFrames(GetPacketGranuleCount count)
    {
        var starts = new long[_packetEnds.Count - HeaderPacketCount + 1];
        for (var i = 1; i < starts.Length - 1; i++)
            starts[i + 1] = starts[i] + count(PacketAt(HeaderPacketCount + i));
        return starts;
    }

    private Packet PacketAt(int index) => new(_data, index == 0 ? 0 : _packetEnds[index - 1], _packetEnds[index]);

    /// <summary>Appends the content of a page to that of the earlier ones. Returns the length of the page.</summary>
    private int ReadPage(Span<byte> page, ref int filled)
    {
        if (page.Length < HeaderLength || !page.StartsWith("OggS"u8) || page.Length < HeaderLength + page[26])
            throw new InvalidDataException($"No Ogg page begins {page.Length} bytes before the end of the file.");
        // The last byte of the header is the number of parts, whose sizes follow it.
        var sizes = page.Slice(HeaderLength, page[26]);
        var start = HeaderLength + sizes.Length;
        var length = start;
        foreach (var size in sizes)
            length += size;
        if (page.Length < length || !HasValidChecksum(page[..length]))
            throw new InvalidDataException($"The Ogg page {page.Length} bytes before the end of the file is damaged.");
        var serial = BinaryPrimitives.ReadInt32LittleEndian(page[14..]);
        if (_packetEnds.Count == 0 && filled == 0)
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
            // A part of 255 bytes is continued by the next one.
            if (size < 255)
                _packetEnds.Add(end);
        }

        page[start..length].CopyTo(_data.AsSpan(filled));
        filled = end;
        return length;
    }

    private static bool HasValidChecksum(Span<byte> page)
    {
        var checksum = page.Slice(22, 4);
        var expected = BinaryPrimitives.ReadUInt32LittleEndian(checksum);
        checksum.Clear();
        var crc = 0u;
        foreach (var value in page)
            crc = crc << 8 ^ CrcTable[crc >> 24 ^ value];
        return crc == expected;
    }

    private static uint CreateCrcEntry(int value)
    {
        var crc = (uint)value << 24;
        for (var i = 0; i < 8; i++)
            crc = crc << 1 ^ (crc >> 31) * 0x04C11DB7;
        return crc;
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
