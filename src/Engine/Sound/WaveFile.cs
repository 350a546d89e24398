/*
 * Reads PCM samples straight from the stream, which it owns and closes. The constructor walks the
 * chunks up to the data and picks up the format on the way. The stream's position is the only
 * record of the next frame: Seek moves it, and Read derives the remaining frames from it.
 */
namespace Engine;

/// <summary>An uncompressed WAV file.</summary>
internal sealed class WaveFile : SoundFile
{
    private const int FirstChunkOffset = 12;

    private readonly Stream _stream;
    private readonly PcmFormat _format;
    private readonly RiffChunk _data;
    private byte[] _buffer = [];

    public WaveFile(Stream stream)
    {
        _stream = stream;
        try
        {
            var chunk = RiffChunk.ReadHeader(stream, FirstChunkOffset, stream.Length);
            // Ends at the first data chunk, so the format has to come before it.
            for (; chunk is { Name: not "data" } other; chunk = RiffChunk.ReadHeader(stream, other.Next, stream.Length))
            {
                if (other.Name == "fmt ")
                    _format = PcmFormat.Read(other.Read(stream));
            }

            if (chunk is not { } data || _format == default)
                throw new InvalidDataException("The WAV file has no format or no data.");
            _data = data;
            Seek(0);
        }
        catch
        {
            stream.Dispose();
            throw;
        }
    }

    public override int Channels => _format.Channels;

    public override int Rate => _format.Rate;

    /// <summary>
    /// Rounds down, so an incomplete last frame is dropped: 10 bytes at 4 per frame give 2 frames.
    /// </summary>
    public override long Frames => _data.Length / _format.FrameBytes;

    public override int Read(Span<float> target)
    {
        var remainingFrames = Frames - (_stream.Position - _data.Start) / _format.FrameBytes;
        var byteCount = (int)Math.Min(target.Length / Channels, remainingFrames) * _format.FrameBytes;
        if (_buffer.Length < byteCount)
            _buffer = new byte[byteCount];
        var count = _stream.ReadAtLeast(_buffer.AsSpan(0, byteCount), byteCount, false) / _format.SampleBytes;
        // The buffer is reused and can hold older bytes after the new ones, so only the target's
        // length tells how many samples are new.
        _format.Convert(_buffer, target[..count]);
        return count;
    }

    public override void Seek(long frame) =>
        _stream.Position = _data.Start + Math.Clamp(frame, 0, Frames) * _format.FrameBytes;

    public override void Dispose() => _stream.Dispose();
}
