using System.Buffers.Binary;

namespace Engine;

/// <summary>Reads an AVI file with JPEG or WebP pictures at a constant rate. Its sound is uncompressed in chunks
/// between the pictures, or an Ogg Vorbis file in one chunk. One thread reads the pictures, and another the
/// sound.</summary>
internal sealed class VideoFile : SoundFile
{
    private const int FirstChunkOffset = 12;
    private const int FrameRateOffset = 20;
    /// <summary>How deep lists inside other lists are read. In a damaged file there could be any number of
    /// levels.</summary>
    private const int MaxDepth = 3;

    /// <summary>The number that stands for Ogg Vorbis in the description of the sound's format.</summary>
    private const int OggVorbis = 0x674F;

    /// <summary>The size of an entry in the index, in bytes.</summary>
    private const int IndexEntryBytes = 16;

    /// <summary>The size in bytes from which on an index is ignored.</summary>
    private const int MaxIndexBytes = 1 << 22;

    private readonly Stream _stream;
    private readonly SoundFile _sound;
    private readonly List<RiffChunk> _soundChunks = [];
    private List<RiffChunk> _pictureChunks = [];

    /// <summary>The offset of the list that contains the pictures. The offsets in the index are relative to
    /// it.</summary>
    private long _movieOffset;
    private byte[] _soundFormat = [];
    private string _pictureChunkName = "";
    private string _soundChunkName = "";
    private int _streamCount;

    public VideoFile(Stream stream)
    {
        _stream = stream;
        try
        {
            ReadChunks(FirstChunkOffset, stream.Length, depth: 0);
            if (_pictureChunks.Count == 0 || _soundChunks.Count == 0 || _soundFormat.Length < 2)
                throw new InvalidDataException("The video has no pictures or no sound that can be read.");
            _sound = BinaryPrimitives.ReadUInt16LittleEndian(_soundFormat) == OggVorbis
                ? new VorbisFile(new MemoryStream(Read(_soundChunks[0])))
                : new InterleavedSound(stream, PcmFormat.Read(_soundFormat), _soundChunks);
        }
        catch
        {
            stream.Dispose();
            throw;
        }
    }

    public override int Channels => _sound.Channels;

    public override int Rate => _sound.Rate;

    public override long Frames => _sound.Frames;

    /// <summary>Pictures per second.</summary>
    public double FrameRate { get; private set; }

    public int PictureCount => _pictureChunks.Count;

    /// <summary>Reads a picture, which is a JPEG or WebP file.</summary>
    public byte[] ReadPicture(int index) => Read(FindPicture(index));

    /// <summary>Returns the picture's offset in the file. Repeated pictures have the same offset.</summary>
    public long PictureOffset(int index) => FindPicture(index).Start;

    public override int Read(Span<float> target) => _sound.Read(target);

    public override void Seek(long frame) => _sound.Seek(frame);

    public override void Dispose()
    {
        _sound.Dispose();
        lock (_stream)
            _stream.Dispose();
    }

    /// <summary>Finds a picture's chunk. An empty chunk repeats the picture before it.</summary>
    private RiffChunk FindPicture(int index)
    {
        while (index > 0 && _pictureChunks[index].Length == 0)
            index--;
        return _pictureChunks[index];
    }

    private byte[] Read(RiffChunk chunk)
    {
        var content = new byte[chunk.Length];
        lock (_stream)
        {
            _stream.Position = chunk.Start;
            _stream.ReadExactly(content);
        }

        return content;
    }

    private void ReadChunks(long offset, long end, int depth)
    {
        // The index counts from the name of the list, four bytes before its first chunk.
        var listOffset = offset - 4;
        var isPicture = false;
        while (RiffChunk.ReadHeader(_stream, offset, end) is { } chunk)
        {
            // "strh" is the header of a stream, "strf" its format, and "idx1" the index.
            if (chunk.Name == "LIST" && depth < MaxDepth)
                ReadChunks(chunk.Start + 4, chunk.Start + chunk.Length, depth + 1);
            else if (chunk.Name == "strh")
                isPicture = ReadStreamHeader(chunk.Read(_stream), _streamCount++);
            else if (chunk.Name == "strf" && !isPicture && _soundChunkName == $"{_streamCount - 1:00}wb")
                _soundFormat = chunk.Read(_stream);
            else if (chunk.Name == _pictureChunkName)
                AddPicture(chunk, listOffset);
            else if (chunk.Name == _soundChunkName)
                _soundChunks.Add(chunk);
            else if (chunk is { Name: "idx1", Length: < MaxIndexBytes })
                ReadIndex(Read(chunk));
            offset = chunk.Next;
        }
    }

    private void AddPicture(RiffChunk picture, long listOffset)
    {
        _pictureChunks.Add(picture);
        _movieOffset = listOffset;
    }

    /// <summary>Reads the index, which can show pictures more than once. In many files its offsets are relative to
    /// something else. Such an index is ignored, and the pictures follow in the order of the file.</summary>
    private void ReadIndex(ReadOnlySpan<byte> index)
    {
        var chunksByStart = _pictureChunks.ToDictionary(static picture => picture.Start);
        List<RiffChunk> orderedChunks = [];
        for (; index.Length >= IndexEntryBytes; index = index[IndexEntryBytes..])
        {
            if (!index.StartsWith(System.Text.Encoding.ASCII.GetBytes(_pictureChunkName)))
                continue;
            // The index has the position of the chunk's header, eight bytes before the content.
            var start = _movieOffset + BinaryPrimitives.ReadUInt32LittleEndian(index[8..]) + 8;
            if (!chunksByStart.TryGetValue(start, out var picture))
                return;
            orderedChunks.Add(picture);
        }

        if (orderedChunks.Count > 0)
            _pictureChunks = orderedChunks;
    }

    /// <summary>Reads the header of a stream, and returns whether it is that of the pictures. Of each kind only the
    /// first stream is used.</summary>
    private bool ReadStreamHeader(ReadOnlySpan<byte> header, int number)
    {
        if (header.StartsWith("auds"u8) && _soundChunkName == "")
            _soundChunkName = $"{number:00}wb";
        if (!header.StartsWith("vids"u8) || _pictureChunkName != "")
            return false;
        if (header.Length < FrameRateOffset + 8
            || (!header[4..].StartsWith("MJPG"u8) && !header[4..].StartsWith("WEBP"u8)))
        {
            throw new InvalidDataException("The video's pictures are neither JPEG nor WebP files.");
        }

        _pictureChunkName = $"{number:00}dc";
        FrameRate = (double)BinaryPrimitives.ReadUInt32LittleEndian(header[(FrameRateOffset + 4)..]) /
            BinaryPrimitives.ReadUInt32LittleEndian(header[FrameRateOffset..]);
        if (!double.IsFinite(FrameRate) || FrameRate <= 0)
            throw new InvalidDataException($"The video has an invalid frame rate: {FrameRate}.");
        return true;
    }
}
