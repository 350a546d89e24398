/*
 * Decodes Ogg Vorbis data to float samples through NVorbis. The constructor copies the rest of the
 * stream into an array and closes the stream, so later reads and seeks work on memory. Read and
 * Seek share a frame position that bounds what is requested from the decoder, and its exceptions
 * become InvalidDataException.
 */
using NVorbis;

namespace Engine;

/// <summary>An Ogg Vorbis file, which is kept in memory compressed.</summary>
internal sealed class VorbisFile : SoundFile
{
    private readonly StreamDecoder _decoder;
    private long _position;

    public VorbisFile(Stream stream)
    {
        using (stream)
        {
            var file = new byte[stream.Length - stream.Position];
            stream.ReadExactly(file);
            // Clipping is done after mixing.
            _decoder = TranslateExceptions(() => new StreamDecoder(new OggPackets(file)) { ClipSamples = false });
        }

        // Frames is still 0 here, so the position is clamped to 0, and only Seek's test for 0 lets
        // the call reach the decoder.
        Seek(0);
        Frames = _decoder.TotalSamples;
    }

    public override int Channels => _decoder.Channels;

    public override int Rate => _decoder.SampleRate;

    public override long Frames { get; }

    public override int Read(Span<float> target)
    {
        // Rounds down to whole frames: with 2 channels and room for 5 samples, it requests 4.
        var count = (int)Math.Min(target.Length / Channels, Frames - _position) * Channels;
        if (count <= 0)
            return 0;
        // A lambda can't capture a span, so TranslateExceptions can't be used here.
        try
        {
            count = _decoder.Read(target[..count], 0, count);
        }
        catch (Exception error) when (IsFileError(error))
        {
            throw CreateException(error);
        }

        _position += count / Channels;
        return count;
    }

    public override void Seek(long frame)
    {
        _position = Math.Clamp(frame, 0, Math.Max(0, Frames));
        // At the end the decoder isn't moved, since Read returns 0 before using it.
        if (_position == 0 || _position < Frames)
        {
            TranslateExceptions(() =>
            {
                _decoder.SeekTo(_position);
                return true;
            });
        }
    }

    public override void Dispose() => _decoder.Dispose();

    private static T TranslateExceptions<T>(Func<T> action)
    {
        try
        {
            return action();
        }
        catch (Exception error) when (IsFileError(error))
        {
            throw CreateException(error);
        }
    }

    /// <summary>Whether an exception comes from a damaged file. The decoder checks little, so it can be of any
    /// type.</summary>
    private static bool IsFileError(Exception error) => error is not OutOfMemoryException;

    private static InvalidDataException CreateException(Exception error) =>
        new("The Vorbis file is damaged: " + error.Message, error);
}
