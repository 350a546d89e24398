namespace Engine;

/// <summary>Reads uncompressed sound that is stored in chunks between a video's pictures. The thread for the pictures
/// reads the same stream.</summary>
internal sealed class InterleavedSound : SoundFile
{
    private readonly Stream _stream;
    private readonly PcmFormat _format;
    private readonly IReadOnlyList<RiffChunk> _chunks;

    /// <summary>The first frame of each chunk, and the end of the last.</summary>
    private readonly List<long> _startFrames = [0];
    private byte[] _buffer = [];
    private long _position;

    public InterleavedSound(Stream stream, PcmFormat format, IReadOnlyList<RiffChunk> chunks)
    {
        _stream = stream;
        _format = format;
        _chunks = chunks;
        foreach (var chunk in chunks)
            _startFrames.Add(_startFrames[^1] + chunk.Length / format.FrameBytes);
    }

    public override int Channels => _format.Channels;

    public override int Rate => _format.Rate;

    public override long Frames => _startFrames[^1];

    public override int Read(Span<float> target)
    {
        if (_position >= Frames)
            return 0;
        var found = _startFrames.BinarySearch(_position);
        // Inside a chunk, the search returns the complement of the next chunk's index.
        var chunk = found < 0 ? ~found - 1 : found;
        // Skips empty chunks, which have the same first frame as the next one.
        while (_startFrames[chunk + 1] == _position)
            chunk++;
        var frames = (int)Math.Min(target.Length / Channels, _startFrames[chunk + 1] - _position);
        var length = frames * _format.FrameBytes;
        if (_buffer.Length < length)
            _buffer = new byte[length];
        lock (_stream)
        {
            _stream.Position = _chunks[chunk].Start + (_position - _startFrames[chunk]) * _format.FrameBytes;
            _stream.ReadExactly(_buffer, 0, length);
        }

        _format.Convert(_buffer, target[..(frames * Channels)]);
        _position += frames;
        return frames * Channels;
    }

    public override void Seek(long frame) => _position = Math.Clamp(frame, 0, Frames);

    /// <summary>Does nothing, since the stream belongs to the video.</summary>
    public override void Dispose() { }
}
