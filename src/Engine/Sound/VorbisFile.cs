using NVorbis;

namespace Engine;

internal sealed class VorbisFile : SoundFile
{
    private readonly VorbisReader _reader;

    public VorbisFile(Stream stream)
    {
        try
        {
            _reader = new VorbisReader(stream, closeOnDispose: true);
            Frames = _reader.TotalSamples;
        }
        catch (Exception error) when (IsFault(error))
        {
            stream.Dispose();
            throw Broken(error);
        }
    }

    public override int Channels => _reader.Channels;

    public override int Rate => _reader.SampleRate;

    public override long Frames { get; }

    public override int Read(Span<float> target)
    {
        try
        {
            return _reader.ReadSamples(target[..(target.Length / Channels * Channels)]);
        }
        catch (Exception error) when (IsFault(error))
        {
            throw Broken(error);
        }
    }

    public override void Seek(long frame)
    {
        try
        {
            _reader.SeekTo(Math.Clamp(frame, 0, Frames));
        }
        catch (Exception error) when (IsFault(error))
        {
            throw Broken(error);
        }
    }

    public override void Dispose() => _reader.Dispose();

    /// The decoder checks little: a broken file shows as whatever it trips over.
    private static bool IsFault(Exception error) => error is not OutOfMemoryException;

    private static InvalidDataException Broken(Exception error) => new("The sound is broken: " + error.Message, error);
}
