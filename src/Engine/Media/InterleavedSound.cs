namespace Engine;

/// <summary>Reads uncompressed sound that is stored in chunks between a video's pictures. The thread for the pictures
/// reads the same stream.</summary>
internal sealed class InterleavedSound : SoundFile
{
    private readonly Stream _stream;
    private readonly PcmFormat _format;
    private readonly IReadOnlyList<RiffChunk> _pieces;

    /// <summary>The first frame of each chunk, and the end of the last.</summary>
    private readonly List<long> _starts = [0];
    private byte[] _buffer = [];
    private long _position;

    public InterleavedSound(Stream stream, PcmFormat format, IReadOnlyList<RiffChunk> pieces)
    {
        _stream = stream;
        _format = format;
        _pieces = pieces;
        foreach (var piece in pieces)
            _starts.Add(_starts[^1] + piece.Length / format.FrameBytes);
    }

    public override int Channels => _format.Channels;

    public override int Rate => _format.Rate;

    public override long Frames => _starts[^1];

    public override int Read(Span<float> target)
    {
        if (_position >= Frames)
            return 0;
        var found = _starts.BinarySearch(_position);
        var piece = found < 0 ? ~found - 1 : found;
        // Skips empty chunks, which have the same first frame as the next one.
        while (_starts[piece + 1] == _position)
            piece++;
        var frames = (int)Math.Min(target.Length / Channels, _starts[piece + 1] - _position);
        var length = frames * _format.FrameBytes;
        if (_buffer.Length < length)
            _buffer = new byte[length];
        lock (_stream)
        {
            _stream.Position = _pieces[piece].Start + (_position - _starts[piece]) * _format.FrameBytes;
            _stream.ReadExactly(_buffer, 0, length);
        }

        _format.Convert(_buffer, target[..(frames * Channels)]);
        _position += frames;
        return frames * Channels;
    }

    public override void Seek(long frame) => _position = Math.Clamp(frame, 0, Frames);

    /// <summary>Does nothing, for the stream belongs to the video.</summary>
    public override void Dispose() { }
}
