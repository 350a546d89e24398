namespace Engine;

/// <summary>Samples of a file, read from the beginning to the end or from any frame.</summary>
internal abstract class SoundFile : IDisposable
{
    public abstract int Channels { get; }

    public abstract int Rate { get; }

    public abstract long Frames { get; }

    /// <summary>Tells the kind by the first bytes. Whatever is wrong with the file is an
    /// `InvalidDataException`.</summary>
    public static SoundFile Open(Stream stream)
    {
        Span<byte> mark = stackalloc byte[12];
        mark = mark[..stream.ReadAtLeast(mark, mark.Length, throwOnEndOfStream: false)];
        stream.Position = 0;
        SoundFile? file = null;
        if (mark.StartsWith("OggS"u8))
            file = new VorbisFile(stream);
        else if (mark.StartsWith("RIFF"u8))
            file = mark.EndsWith("AVI "u8) ? new VideoFile(stream) : new WaveFile(stream);
        if (file is { Frames: > 0 })
            return file;
        stream.Dispose();
        throw new InvalidDataException(file is null ? "Not a sound that can be read." : "The sound is empty.");
    }

    /// <summary>The number of samples, whole frames; 0 at the end.</summary>
    public abstract int Read(Span<float> target);

    public abstract void Seek(long frame);

    public abstract void Dispose();
}
