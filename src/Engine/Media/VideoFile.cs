using System.Buffers.Binary;

namespace Engine;

/// An AVI file: JPEG pictures at an even pace, and uncompressed sound in pieces between them. Sound and pictures are
/// read by two threads.
internal sealed class VideoFile : SoundFile
{
    private const int FirstChunk = 12;
    private const int PaceAt = 20;
    private const int DeepestList = 3;

    private readonly Stream _stream;
    private readonly List<RiffChunk> _pictures = [];
    private readonly List<RiffChunk> _sounds = [];

    /// The frame that each piece of sound begins at, and the end of the last.
    private readonly List<long> _starts = [0];
    private PcmFormat _format;
    private string _pictureMark = "";
    private string _soundMark = "";
    private byte[] _buffer = [];
    private long _position;
    private int _streams;

    public VideoFile(Stream stream)
    {
        _stream = stream;
        try
        {
            Walk(FirstChunk, stream.Length, depth: 0);
            if (_pictures.Count == 0 || _sounds.Count == 0)
                throw new InvalidDataException("The video has no pictures or no sound that can be read.");
        }
        catch
        {
            stream.Dispose();
            throw;
        }
    }

    public override int Channels => _format.Channels;

    public override int Rate => _format.Rate;

    public override long Frames => _starts[^1];

    /// Pictures a second.
    public double Pace { get; private set; }

    public int PictureCount => _pictures.Count;

    /// A JPEG file.
    public byte[] ReadPicture(int index)
    {
        // An empty one repeats the picture before.
        while (index > 0 && _pictures[index].Length == 0)
            index--;
        var file = new byte[_pictures[index].Length];
        lock (_stream)
        {
            _stream.Position = _pictures[index].Start;
            _stream.ReadExactly(file);
        }

        return file;
    }

    public override int Read(Span<float> target)
    {
        if (_position >= Frames)
            return 0;
        var found = _starts.BinarySearch(_position);
        var piece = found < 0 ? ~found - 1 : found;
        var frames = (int)Math.Min(target.Length / Channels, _starts[piece + 1] - _position);
        var length = frames * _format.FrameBytes;
        if (_buffer.Length < length)
            _buffer = new byte[length];
        lock (_stream)
        {
            _stream.Position = _sounds[piece].Start + (_position - _starts[piece]) * _format.FrameBytes;
            _stream.ReadExactly(_buffer, 0, length);
        }

        _format.Convert(_buffer, target[..(frames * Channels)]);
        _position += frames;
        return frames * Channels;
    }

    public override void Seek(long frame) => _position = Math.Clamp(frame, 0, Frames);

    public override void Dispose()
    {
        lock (_stream)
            _stream.Dispose();
    }

    private void Walk(long at, long end, int depth)
    {
        var isPicture = false;
        while (RiffChunk.Find(_stream, at, end) is { } chunk)
        {
            if (chunk.Name == "LIST" && depth < DeepestList)
                Walk(chunk.Start + 4, chunk.Start + chunk.Length, depth + 1);
            else if (chunk.Name == "strh")
                isPicture = TakeStream(chunk.Read(_stream), _streams++);
            else if (chunk.Name == "strf" && !isPicture && _soundMark == $"{_streams - 1:00}wb")
                _format = PcmFormat.Read(chunk.Read(_stream));
            else if (chunk.Name == _pictureMark)
                _pictures.Add(chunk);
            else if (chunk.Name == _soundMark && _format != default)
                TakeSound(chunk);
            at = chunk.Next;
        }
    }

    private void TakeSound(RiffChunk chunk)
    {
        _sounds.Add(chunk);
        _starts.Add(_starts[^1] + chunk.Length / _format.FrameBytes);
    }

    /// Whether it is the one with the pictures. Of each kind the first counts.
    private bool TakeStream(ReadOnlySpan<byte> header, int number)
    {
        if (header.StartsWith("auds"u8) && _soundMark == "")
            _soundMark = $"{number:00}wb";
        if (!header.StartsWith("vids"u8) || _pictureMark != "")
            return false;
        if (header.Length < PaceAt + 8 || !header[4..].StartsWith("MJPG"u8))
            throw new InvalidDataException("The video's pictures are of a kind that can't be read.");
        _pictureMark = $"{number:00}dc";
        Pace = (double)BinaryPrimitives.ReadUInt32LittleEndian(header[(PaceAt + 4)..]) /
            BinaryPrimitives.ReadUInt32LittleEndian(header[PaceAt..]);
        if (!double.IsFinite(Pace) || Pace <= 0)
            throw new InvalidDataException("The video's pictures have no pace.");
        return true;
    }
}
